/*
 * Checks the system names and processor widths that `system-info` reports, with the system, kernel
 * version and processor all set by the tests.
 */
import { arch, release } from 'node:os'
import { afterEach, expect, test, vi } from 'vitest'
import { getCommonArch, getOSInfo } from './system-info'

const system = vi.hoisted(() => ({ name: '' }))
vi.mock('../config/system', () => ({
  isWindows: () => system.name === 'windows',
  isMacOs: () => system.name === 'mac',
}))
vi.mock('node:os', () => ({
  arch: vi.fn(() => 'x64'),
  hostname: () => 'desk',
  platform: () => 'any',
  release: vi.fn(),
}))

afterEach(() => vi.unstubAllGlobals())

// Kernel 23 is found in the table as Sonoma. 99 isn't, so the name is left out without a gap of
// two spaces.
test.each([
  ['mac', '23.6.0', 'macOS Sonoma 14.6'],
  ['mac', '99.0.0', 'macOS 14.6'],
  ['linux', '6.1.0', 'Linux 6.1.0'],
  ['windows', '10.0.22631', '10.0.22631'],
])('%s %s is called "%s"', (name, kernel, osName) => {
  system.name = name
  vi.mocked(release).mockReturnValue(kernel)
  // `getSystemVersion` comes from Electron and is absent in plain Node, so a copy of `process`
  // supplies it.
  vi.stubGlobal('process', { ...process, getSystemVersion: () => '14.6' })
  expect(getOSInfo()).toMatchObject({ osName, deviceName: 'desk', release: kernel, cpuBit: '64' })
})

test('processors of 32 bits are told apart', () => {
  vi.mocked(arch).mockReturnValue('ia32')
  expect(getCommonArch()).toEqual(['ia32', '32'])
})
