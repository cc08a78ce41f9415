import { appendFileSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { Journal } from './journal'

const folder = mkdtempSync(join(tmpdir(), 'journal-'))
afterAll(() => rmSync(folder, { recursive: true }))

test('a line that a killed platform left unfinished costs nothing else', () => {
  const file = join(folder, 'journal')
  const addresses = { main: 'http://127.0.0.1:1', pc: '', passport: '' }
  const run = (port: number) => {
    const journal = new Journal<string>(file, { ...addresses, main: `http://127.0.0.1:${port}` })
    journal.open(() => ['first'])
    return journal
  }
  const journal = run(1)
  journal.append('http://127.0.0.1:1/a.png')
  journal.close()
  appendFileSync(file, '"unfin')

  const stderr = vi.spyOn(process.stderr, 'write').mockReturnValue(true)
  const second = run(2)
  second.append('last')
  second.close()
  expect(run(3).entries).toEqual(['first', 'http://127.0.0.1:3/a.png', undefined, 'last'])
  stderr.mockRestore()
})
