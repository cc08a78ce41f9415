import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { SingleInstance } from './single-instance'

const folder = mkdtempSync(join(tmpdir(), 'single-instance-'))
afterAll(() => rmSync(folder, { recursive: true }))

test('a lock from before a reboot holds nobody up, whoever has got its number since', () => {
  const kill = vi.spyOn(process, 'kill').mockImplementation(() => {
    throw Object.assign(new Error(), { code: 'EPERM' })
  })
  writeFileSync(join(folder, 'instance.lock'), `${process.ppid} 1`)
  const instance = new SingleInstance(folder)
  expect(instance.acquire()).toBe(true)
  expect(new SingleInstance(folder).acquire()).toBe(false)
  instance.release()
  kill.mockRestore()
})
