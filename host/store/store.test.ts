import { mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { KeyValueStore } from './key-value-store'
import { getLocalData } from './local-data'

let folder: string
vi.mock('electron', () => ({ app: { getPath: () => folder } }))

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'store-'))
})
afterEach(() => rmSync(folder, { recursive: true }))

test('stored values outlive the process, and a broken file leaves the defaults', () => {
  const path = join(folder, 'storage.json')
  const open = () => new KeyValueStore(() => path, { loginInfo: {}, other: 1 })
  expect(open().get('loginInfo')).toEqual({})
  open().set('loginInfo', { uid: 7 })
  open().set('other', 2)
  expect(open().get('loginInfo')).toEqual({ uid: 7 })

  writeFileSync(path, '{"loginInfo":{"ui')
  expect(open().get('loginInfo')).toEqual({})
  open().set('other', 3)
  expect(open().get('other')).toBe(3)
})

test('a full disk keeps no value that has to go', () => {
  const path = join(folder, 'storage.json')
  const open = () => new KeyValueStore(() => path, { loginInfo: {} })
  open().set('loginInfo', { uid: 7 })
  symlinkSync('/dev/full', `${path}.new`)
  expect(() => open().set('loginInfo', { uid: 8 })).toThrow()
  expect(open().get('loginInfo')).toEqual({ uid: 7 })
  open().forget('loginInfo')
  expect(open().get('loginInfo')).toEqual({})
})

test('the local data file is made when missing, and tells when it is broken', () => {
  const path = join(folder, 'data.json')
  expect(getLocalData()).toEqual({})
  expect(readFileSync(path, 'utf8')).toBe('{}')
  writeFileSync(path, '{"updater":{"version":"2"}}')
  expect(getLocalData('updater')).toEqual({ version: '2' })
  writeFileSync(path, '{"updater":')
  expect(() => getLocalData('updater')).toThrow(SyntaxError)
})
