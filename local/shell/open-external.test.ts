import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { opened, shell } from './open-external.ts'

const folder = mkdtempSync(join(tmpdir(), 'open-external-'))
const log = join(folder, 'arguments')

/** Puts a program in the place of the desktop's opener that writes down what it was given. */
writeFileSync(join(folder, 'xdg-open'), `#!/bin/sh\nprintf '%s|' "$#" "$@" > '${log}'\n`, {
  mode: 0o755,
})

afterEach(() => {
  vi.unstubAllEnvs()
  opened.length = 0
})

test('an address reaches the desktop as one argument, whatever it contains', async () => {
  vi.stubEnv('PATH', `${folder}:${process.env.PATH}`)
  vi.stubEnv('DISPLAY', ':99')
  vi.stubEnv('ZV_SHELL_CONTROL', '')
  const address = `https://example.com/?a=$(touch%20x);b='c'&d=\`e\``
  await shell.openExternal(address)
  await vi.waitFor(() => expect(readFileSync(log, 'utf8')).toBe(`1|${address}|`))
  expect(opened).toEqual([])
  rmSync(folder, { recursive: true })
})

test('a test run opens nothing and keeps what was asked', async () => {
  vi.stubEnv('DISPLAY', ':99')
  vi.stubEnv('ZV_SHELL_CONTROL', '/tmp/control')
  await shell.openExternal('https://example.com/')
  expect(await shell.openPath('/tmp')).toBe('')
  expect(await shell.openPath('/no/such/folder')).toBe('Failed to open path')
  await expect(shell.openExternal('no address')).rejects.toThrow('Invalid URL')
  expect(opened).toEqual(['https://example.com/', '/tmp'])
  expect(existsSync(log)).toBe(false)
})
