/*
 * Gathers the facts about system and processor that describe this computer. The name follows the
 * configured system, which a start setting may replace, while the other fields come straight from
 * `node:os`.
 */
import { arch, hostname, platform, release } from 'node:os'
import { isMacOs, isWindows } from '../config/system'

/**
 * The keys are major versions of the Darwin kernel, not of macOS: `23.6.0` gives 23, hence Sonoma.
 */
const macReleases: Record<string, string> = {
  24: 'Sequoia',
  23: 'Sonoma',
  22: 'Ventura',
  21: 'Monterey',
  20: 'Big Sur',
  19: 'Catalina',
  18: 'Mojave',
  17: 'High Sierra',
  16: 'Sierra',
  15: 'El Capitan',
  14: 'Yosemite',
  13: 'Mavericks',
  12: 'Mountain Lion',
  11: 'Lion',
  10: 'Snow Leopard',
  9: 'Leopard',
  8: 'Tiger',
  7: 'Panther',
  6: 'Jaguar',
  5: 'Puma',
}

export function getOSInfo() {
  const [architecture, cpuBit] = getCommonArch()
  return {
    osName: osName(),
    deviceName: hostname(),
    release: release(),
    platform: platform(),
    arch: architecture,
    cpuBit,
  }
}

export function getCommonArch(): [arch: string, cpuBit: '64' | '32'] {
  return [arch(), ['arm64', 'x64', 'ppc64'].includes(arch()) ? '64' : '32']
}

function osName(): string {
  if (isWindows()) return release()
  if (!isMacOs()) return `Linux ${release()}`
  const releaseName = macReleases[release().split('.', 1)[0] ?? '']
  // `release()` would give the kernel's version here, so Electron is asked for that of macOS. A
  // release missing from the table gives just "macOS 14.6".
  return ['macOS', releaseName, process.getSystemVersion()].filter(Boolean).join(' ')
}
