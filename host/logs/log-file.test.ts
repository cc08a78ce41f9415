/*
 * Checks LogFile on a real disk: the order of lines, the change to a new file when one is full,
 * and recovery when the folder is cleared or can't be made. Each test gets a temporary folder of
 * its own.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { LogFile } from './log-file'

let folder: string
let path: string

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'log-file-'))
  // BizLog doesn't exist yet; LogFile has to make it.
  path = join(folder, 'BizLog', 'default.log')
})
afterEach(() => rmSync(folder, { recursive: true }))

const numbers = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, index) => `${from + index}`)

test('lines reach the file in call order, the last ones also when the process ends at once', async () => {
  const file = new LogFile(path)
  for (const line of numbers(0, 100)) file.append(line)
  // These turns let the write of the first hundred lines start, so flushSync meets a running write
  // with another hundred lines waiting.
  await Promise.resolve()
  await Promise.resolve()
  for (const line of numbers(100, 200)) file.append(line)
  file.flushSync()
  expect(readFileSync(path, 'utf8')).toBe(`${numbers(0, 200).join('\n')}\n`)

  file.append('200')
  await file.flush()
  expect(readFileSync(path, 'utf8')).toBe(`${numbers(0, 201).join('\n')}\n`)
})

test('a full file becomes the one old file', async () => {
  for (const line of ['first start', 'second start']) {
    // A new LogFile on the same path acts like a restart: it has to take the size from the file on
    // disk.
    const file = new LogFile(path, 30)
    file.append(line)
    await file.flush()
  }
  // The two starts left 12 + 13 = 25 bytes. "third" needs 6 more, which passes 30, so they move to
  // the old file. "fourth" makes 13, and the 20 bytes of "fifth" force a second move that replaces
  // the first old file.
  const file = new LogFile(path, 30)
  for (const line of ['third', 'fourth', 'fifth: no room left']) {
    file.append(line)
    await file.flush()
  }
  const folderOfFile = join(folder, 'BizLog')
  expect(readdirSync(folderOfFile).sort()).toEqual(['default.log', 'default.old.log'])
  expect(readFileSync(path, 'utf8')).toBe('fifth: no room left\n')
  expect(readFileSync(join(folderOfFile, 'default.old.log'), 'utf8')).toBe('third\nfourth\n')
})

test('a log folder that somebody clears fills again', async () => {
  const file = new LogFile(path)
  file.append('cleared')
  await file.flush()
  // The descriptor is still open here; lines written to it would vanish with the deleted file.
  rmSync(join(folder, 'BizLog'), { recursive: true })
  file.append('kept')
  await file.flush()
  expect(readFileSync(path, 'utf8')).toBe('kept\n')
})

test('a folder that cannot be made costs the lines only', async () => {
  // A plain file of that name makes mkdirSync throw. Lines leave the queue before the file is
  // opened, so they are lost and not tried again.
  writeFileSync(join(folder, 'BizLog'), 'a file in its place')
  const file = new LogFile(path)
  file.append('lost')
  await file.flush()
  file.append('lost as well')
  file.flushSync()
  rmSync(join(folder, 'BizLog'))
  file.append('kept')
  await file.flush()
  expect(readFileSync(path, 'utf8')).toBe('kept\n')
})
