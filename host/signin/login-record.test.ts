import { beforeEach, expect, test, vi } from 'vitest'
import type { StoredLoginInfo } from '../store/storage'

const disk = vi.hoisted(() => ({ loginInfo: {} as unknown, canEncrypt: true }))

vi.mock('../store/storage', () => ({
  storage: {
    get: () => disk.loginInfo,
    set: (_key: string, value: unknown) => {
      disk.loginInfo = value
    },
  },
}))
vi.mock('../logs/logger', () => ({ logger: { error() {} } }))
vi.mock('electron', () => ({
  safeStorage: {
    encryptStringAsync: async (text: string) => {
      if (!disk.canEncrypt) throw new Error('No key')
      return Buffer.from(text).reverse()
    },
    decryptStringAsync: async (encrypted: Buffer) => {
      if (!disk.canEncrypt) throw new Error('No key')
      return { result: Buffer.from(encrypted).reverse().toString(), shouldReEncrypt: false }
    },
  },
}))

const record = {
  uid: 7,
  biz_type: 47,
  short_token: 'short-secret',
  client_type: 0,
  long_token_id: '12',
  long_token: 'long-secret',
  jwt_token: 'jwt-secret',
}

/** The record as a new start of the application finds it. */
async function open() {
  vi.resetModules()
  return (await import('./login-record')).loginRecord
}

beforeEach(() => {
  disk.loginInfo = {}
  disk.canEncrypt = true
})

test('a sign-in outlives the application, and the disk never has it in clear', async () => {
  await (await open()).write(record)
  expect(JSON.stringify(disk.loginInfo)).not.toContain('secret')
  expect(await (await open()).read()).toEqual({ ...record, token: '7_47_short-secret_12' })
})

test('a record that was stored in clear is taken over encrypted', async () => {
  disk.loginInfo = record
  expect(await (await open()).read()).toMatchObject(record)
  await vi.waitFor(() => expect((disk.loginInfo as StoredLoginInfo).encrypted).toBeTypeOf('string'))
  expect(await (await open()).read()).toMatchObject(record)
})

test.each([null, { encrypted: 'AAAA' }, { encrypted: 1 }])(
  'a stored record like %j counts as signed out',
  async (stored) => {
    disk.loginInfo = stored
    expect(await (await open()).read()).toEqual({ token: '', jwt_token: '', long_token: '' })
  },
)

test('without encryption a sign-in stays in memory, and an encrypted one waits', async () => {
  await (await open()).write(record)
  const stored = disk.loginInfo
  disk.canEncrypt = false
  const loginRecord = await open()
  expect((await loginRecord.read()).token).toBe('')
  expect(disk.loginInfo).toBe(stored)

  await loginRecord.write(record)
  expect((await loginRecord.read()).token).toBe('7_47_short-secret_12')
  expect(disk.loginInfo).toEqual({})
})

test('the last of several writes is the one that stays', async () => {
  const loginRecord = await open()
  const first = loginRecord.write(record)
  await Promise.all([first, loginRecord.write({ jwt_token: '', long_token: '' })])
  expect((await (await open()).read()).token).toBe('')
})
