/*
 * Checks encryption against real key files in a throwaway folder. Each test gets its own folder
 * through XDG_CONFIG_HOME and an application that reports itself ready. Since loaded keys are
 * remembered by folder, a new folder also means a new key, and no test meets the key of an earlier
 * one.
 */
import { execFile } from 'node:child_process'
import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { build } from 'vite'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { application, connectApplication } from './application.ts'
import { safeStorage } from './safe-storage.ts'

let configuration: string
const keyFolder = () => join(configuration, 'zv-channel-client-keys')

beforeEach(() => {
  configuration = mkdtempSync(join(tmpdir(), 'safe-storage-'))
  vi.stubEnv('XDG_CONFIG_HOME', configuration)
  connectApplication({ ...application, isReady: () => true })
})

afterEach(() => {
  vi.unstubAllEnvs()
  rmSync(configuration, { recursive: true })
})

test('reads back what it encrypted, under a key that only the user can read', () => {
  const text = '令牌 token 🔑'
  const encrypted = safeStorage.encryptString(text)
  expect(safeStorage.decryptString(encrypted)).toBe(text)
  expect(encrypted.includes('token')).toBe(false)
  // Each call draws a new IV, so the same text never has to give the same bytes.
  expect(encrypted.equals(safeStorage.encryptString(text))).toBe(false)
  expect(statSync(keyFolder()).mode & 0o777).toBe(0o700)
  // The exact list also shows that the draft of the key was removed.
  expect(readdirSync(keyFolder())).toEqual(['safe-storage.key'])
  expect(statSync(join(keyFolder(), 'safe-storage.key')).mode & 0o777).toBe(0o600)
})

test('refuses cut, changed and foreign texts', () => {
  const encrypted = safeStorage.encryptString('a sign-in record')
  const changed = Buffer.from(encrypted)
  // The last byte belongs to the ciphertext: flipping its lowest bit leaves prefix, IV and tag
  // whole, so only the tag check can notice.
  changed.writeUInt8(changed.readUInt8(changed.length - 1) ^ 1, changed.length - 1)
  for (const wrong of [encrypted.subarray(0, -1), encrypted.subarray(0, 9), changed]) {
    expect(() => safeStorage.decryptString(wrong)).toThrow('Error while decrypting')
  }
  // Eighty bytes are more than the 31 that precede a ciphertext, so it is the prefix that gets
  // this refused, not the length.
  expect(() => safeStorage.decryptString(Buffer.from('a'.repeat(80)))).toThrow('not appear')
})

test('is unavailable before the application is ready', () => {
  connectApplication({ ...application, isReady: () => false })
  expect(safeStorage.isEncryptionAvailable()).toBe(false)
  expect(() => safeStorage.encryptString('x')).toThrow('before app is ready')
})

test('puts a damaged key aside and goes on with a new one', () => {
  mkdirSync(keyFolder())
  const file = join(keyFolder(), 'safe-storage.key')
  writeFileSync(file, 'short')
  expect(safeStorage.decryptString(safeStorage.encryptString('x'))).toBe('x')
  expect(readFileSync(file)).toHaveLength(32)
  expect(readFileSync(`${file}.damaged`, 'utf8')).toBe('short')
})

test('processes that start at once agree on one key', async () => {
  const entry = join(configuration, 'encrypt.ts')
  writeFileSync(
    entry,
    `import { application, connectApplication } from '${import.meta.dirname}/application.ts'
    import { safeStorage } from '${import.meta.dirname}/safe-storage.ts'
    connectApplication({ ...application, isReady: () => true })
    process.stdout.write(safeStorage.encryptString('one key').toString('base64'))`,
  )
  // The children run plain JavaScript, so the entry is bundled with the modules it imports. The
  // entry lies in the output folder, which therefore must not be emptied.
  await build({
    configFile: false,
    logLevel: 'silent',
    build: { ssr: entry, outDir: configuration, emptyOutDir: false },
  })
  // All eight start before any is awaited, and they inherit the stubbed folder, which has no key
  // yet. This process reads the key only afterwards, so each text must have been encrypted with
  // the key that stayed in the file.
  const starts = Array.from({ length: 8 }, () =>
    promisify(execFile)(process.execPath, [join(configuration, 'encrypt.js')]),
  )
  for (const { stdout } of await Promise.all(starts)) {
    expect(safeStorage.decryptString(Buffer.from(stdout, 'base64'))).toBe('one key')
  }
})
