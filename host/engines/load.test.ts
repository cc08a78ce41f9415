/*
 * Checks the order in which `loadEngine` looks for a module. Every test gets a temporary folder
 * that serves both as the application's resources and as the place of local engines, and small
 * files that export a text show which one was loaded.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { app } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { loadEngine } from './load'

vi.mock('electron', () => ({ app: { isPackaged: false, getAppPath: () => '/application' } }))

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'engines-'))
  // `sign` exists in both places, `input` only as a local module and `im` in neither.
  mkdirSync(join(folder, 'engines', 'sign'), { recursive: true })
  writeFileSync(join(folder, 'engines', 'sign', 'index.js'), 'module.exports = "of the maker"')
  for (const name of ['sign', 'input']) {
    writeFileSync(join(folder, `${name}.cjs`), 'module.exports = "local"')
  }
  // Plain Node has no `resourcesPath`. `loadEngine` reads it at each call, so setting it here is
  // early enough.
  Object.assign(process, { resourcesPath: folder })
  process.env.ZV_LOCAL_ENGINES = folder
})
afterEach(() => {
  rmSync(folder, { recursive: true })
  delete process.env.ZV_LOCAL_ENGINES
})

test("the maker's module goes before the local one", () => {
  expect(loadEngine('sign')).toBe('of the maker')
  // `uiohook-napi` may be tried first, but it is looked up from `/application`, not from this
  // project.
  expect(loadEngine('input')).toBe('local')
  expect(() => loadEngine('im')).toThrow('The im engine is not installed')
})

test.each([
  ['win32', 'ia32', 'ZVIM/windows/x86/DUVIZOD.js'],
  ['darwin', 'arm64', 'ZVIM/darwin/arm64/DUVIZOD.js'],
])('the IM engine for %s on %s is %s', (platform, arch, place) => {
  // `win32` becomes the folder `windows` and `ia32` becomes `x86`, while the names for the Mac
  // stay as they are. The loader gives no extension; resolving adds `.js`.
  vi.stubGlobal('process', { ...process, resourcesPath: folder, platform, arch })
  mkdirSync(join(folder, dirname(place)), { recursive: true })
  writeFileSync(join(folder, place), 'module.exports = "of the maker"')
  expect(loadEngine('im')).toBe('of the maker')
  vi.unstubAllGlobals()
})

test('a packaged application takes no local modules', () => {
  vi.spyOn(app, 'isPackaged', 'get').mockReturnValue(true)
  // `input.cjs` is there and the variable names its folder, so only `isPackaged` keeps it from
  // being loaded.
  expect(() => loadEngine('input')).toThrow('The input engine is not installed')
})
