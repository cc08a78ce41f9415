/*
 * Checks which file `downloadFileAndOpen` leaves behind, who may read it and whether it is opened.
 * `fetch` and Electron's shell are replaced, but the files are real ones in a temporary folder
 * made anew for each test.
 */
import { mkdtemp, readdir, readFile, rm, stat, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { downloadFileAndOpen } from './download-file'

/**
 * The mocks read `folder` at each call, so `beforeEach` can change it after the modules are
 * loaded.
 */
const shell = vi.hoisted(() => ({ folder: '', openPath: vi.fn(async (_path: string) => '') }))
vi.mock('electron', () => ({ app: { getPath: () => shell.folder }, shell }))
vi.mock('../logs/logger', () => ({ logger: { info() {}, error() {} } }))

beforeEach(async () => {
  shell.folder = await mkdtemp(join(tmpdir(), 'download-'))
  shell.openPath.mockClear()
  vi.stubGlobal(
    'fetch',
    vi.fn(async () => new Response('sheet')),
  )
})

afterEach(async () => {
  vi.unstubAllGlobals()
  await rm(shell.folder, { recursive: true })
})

// The slash inside the query must not be taken for part of the path. `..%2F..%5Cautostart` decodes
// to `../..\autostart`, which would lead out of the folder, so the default name is expected
// instead.
test.each([
  ['https://files.example/lists/winners.2026.xls?sign=a/b', 'winners.xlsx'],
  ['https://files.example/a/..%2F..%5Cautostart', 'download.xlsx'],
  ['https://files.example/a:b', 'a_b.xlsx'],
  ['https://files.example/', 'download.xlsx'],
])('%s is saved as %s in the temporary folder and opened', async (url, name) => {
  await downloadFileAndOpen({ url, autoOpen: true })
  expect(await readdir(shell.folder)).toEqual([name])
  expect(await readFile(join(shell.folder, name), 'utf8')).toBe('sheet')
  expect(shell.openPath).toHaveBeenCalledExactlyOnceWith(join(shell.folder, name))
})

test.runIf(process.platform !== 'win32')('nobody else may read a sheet', async () => {
  const path = join(shell.folder, 'winners.xlsx')
  // Writing to an existing file keeps its mode, so a sheet left from before with 0644 is the
  // harder case.
  await writeFile(path, 'of an earlier lottery', { mode: 0o644 })
  await downloadFileAndOpen({ url: 'https://files.example/winners.xlsx', autoOpen: false })
  expect(await readFile(path, 'utf8')).toBe('sheet')
  // The mask removes the bits for the file type and leaves the permissions.
  expect((await stat(path)).mode & 0o777).toBe(0o600)
})

test('only what was asked for is opened', async () => {
  await downloadFileAndOpen({ url: 'https://files.example/list.xlsx', autoOpen: false })
  expect(await readdir(shell.folder)).toEqual(['list.xlsx'])
  expect(shell.openPath).not.toHaveBeenCalled()
})

test('error pages and other addresses leave no file', async () => {
  // Only the first call gets the 404. Any later one would receive a proper sheet and leave a file.
  vi.mocked(fetch).mockResolvedValueOnce(new Response('Gone', { status: 404 }))
  await downloadFileAndOpen({ url: 'https://files.example/list.xlsx', autoOpen: true })
  for (const url of ['', 'list', 'file:///etc/passwd', 'data:text/plain,a']) {
    // A rejection would fail the test here, so unusable addresses have to be passed over quietly.
    await downloadFileAndOpen({ url, autoOpen: true })
  }
  expect(await readdir(shell.folder)).toEqual([])
  expect(shell.openPath).not.toHaveBeenCalled()
  // The one call is that for the error page; the four other addresses are turned down before
  // anything is fetched.
  expect(fetch).toHaveBeenCalledOnce()
})
