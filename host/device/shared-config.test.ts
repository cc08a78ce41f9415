/*
 * Checks the events of `SharedConfig` and where its first `isAdmin` comes from. The system is
 * switched through a shared flag, while the folder check runs against a real temporary folder.
 */
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { SharedConfig } from './shared-config'

/**
 * Importing `shared-config` already builds an instance that asks `isWindows`, so the flag has to
 * exist before the imports run.
 */
const system = vi.hoisted(() => ({ isWindows: false }))
vi.mock('../config/system', () => ({ isWindows: () => system.isWindows }))

afterEach(() => vi.unstubAllEnvs())

test('every setter tells of a change, also of none', () => {
  const config = new SharedConfig()
  const changed = vi.fn()
  config.on('onConfigChange', changed)
  config.setIsOpenedByPCClient(false)
  config.setIsAdmin(false)
  // Both values were set to false, though one was false already.
  expect(changed.mock.calls).toEqual([[config], [config]])
  expect(config.isAdmin).toBe(false)
})

test('only Windows asks for administrator rights', () => {
  expect(new SharedConfig().isAdmin).toBe(true)
  system.isWindows = true
  const windowsFolder = mkdtempSync(join(tmpdir(), 'administrator-'))
  vi.stubEnv('SystemRoot', windowsFolder)
  expect(new SharedConfig().isAdmin).toBe(false)
  // Reading the missing folder failed and counted as no rights; once it exists, a new instance
  // finds it readable.
  mkdirSync(join(windowsFolder, 'System32', 'config'), { recursive: true })
  expect(new SharedConfig().isAdmin).toBe(true)
  rmSync(windowsFolder, { recursive: true })
})
