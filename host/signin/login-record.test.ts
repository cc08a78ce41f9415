import { safeStorage } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'

const disk = vi.hoisted(() => {
  class Disk extends Map<string, unknown> {
    isFull = false
    forget = (key: string) => super.set(key, {})

    override set(key: string, value: unknown) {
      if (this.isFull) throw new Error('ENOSPC: no space left on device')
      return super.set(key, value)
    }
  }
  return new Disk()
})

vi.mock('electron', () => import('../testing/electron'))
vi.mock('../store/storage', () => ({ storage: disk }))
vi.mock('../logs/logger', () => ({ logger: { error() {} } }))

const record = {
  uid: 7,
  biz_type: 47,
  short_token: 'short-secret',
  client_type: 0,
  long_token_id: '12',
  long_token: 'long-secret',
  jwt_token: 'jwt-secret',
}
const token = '7_47_short-secret_12'
const signedOut = { token: '', jwt_token: '', long_token: '' }

const lock = (isLocked: boolean) => Object.assign(safeStorage, { isLocked })

/** The record as a new start of the application finds it. */
async function open() {
  vi.resetModules()
  return (await import('./login-record')).loginRecord
}

beforeEach(() => {
  disk.isFull = false
  disk.set('loginInfo', {})
  lock(false)
})

test('a sign-in outlives the application, and the disk never has it in clear', async () => {
  await (await open()).update(() => record)
  expect(JSON.stringify([...disk])).not.toContain('secret')
  const restored = await (await open()).read()
  expect(restored).toMatchObject({ uid: 7, jwt_token: 'jwt-secret', token })
  expect(restored).toMatchObject({ did: expect.any(String), version: '1.6.4' })
})

test('a sign-in that cannot be renewed is kept as well', async () => {
  await (await open()).update(() => ({ ...record, long_token: '' }))
  expect(await (await open()).read()).toMatchObject({ token, long_token: '' })
})

test('a record that was stored in clear is taken over encrypted', async () => {
  disk.set('loginInfo', record)
  expect(await (await open()).read()).toMatchObject({ token })
  await vi.waitFor(() => expect(JSON.stringify([...disk])).not.toContain('secret'))
  expect(await (await open()).read()).toMatchObject({ token })
})

test.each([null, { encrypted: 'AAAA' }, { encrypted: 1 }])(
  'a stored record like %j counts as signed out',
  async (stored) => {
    disk.set('loginInfo', stored)
    expect(await (await open()).read()).toMatchObject(signedOut)
  },
)

test('without encryption a sign-in stays in memory, and an encrypted one waits', async () => {
  await (await open()).update(() => record)
  const stored = disk.get('loginInfo')
  lock(true)
  const loginRecord = await open()
  expect(await loginRecord.read()).toMatchObject(signedOut)
  expect(disk.get('loginInfo')).toBe(stored)

  await loginRecord.update(() => record)
  expect(await loginRecord.read()).toMatchObject({ token })
  expect(disk.get('loginInfo')).toEqual({})
})

test.each([
  ['a new user', { ...record, uid: 8 }, signedOut],
  ['a sign-out', {}, signedOut],
  ['a renewed token', { ...record, short_token: 'renewed' }, { token }],
])('after %s that a full disk refused, no earlier user comes back', async (_, fields, next) => {
  const loginRecord = await open()
  await loginRecord.update(() => record)
  disk.isFull = true
  expect(await loginRecord.update(() => fields)).toMatchObject(fields)
  expect(await (await open()).read()).toMatchObject(next)
})

test('a sign-in that a full disk refused is stored at the end, where there is room again', async () => {
  const loginRecord = await open()
  disk.isFull = true
  await loginRecord.update(() => record)
  disk.isFull = false
  const { lastTasks } = await import('../startup/hold-quit')
  await Promise.all([...lastTasks].map((task) => task()))
  expect(await (await open()).read()).toMatchObject({ token })
})

test('the last of several changes is the one that stays', async () => {
  const loginRecord = await open()
  await Promise.all([loginRecord.update(() => record), loginRecord.update(() => ({}))])
  expect(await loginRecord.read()).toEqual(signedOut)
  expect(await (await open()).read()).toMatchObject(signedOut)
})
