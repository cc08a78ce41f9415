import { join } from 'node:path'
import { startChild } from './children.mjs'
import { repository } from './targets.mjs'

/**
 * Starts the application in Electron, or else in its stand-in over Chromium.
 * @param {object} settings
 * @param {string} settings.dataFolder
 * @param {import('./platform.mjs').Addresses} settings.addresses of the platform
 * @param {string[]} [settings.rest] further arguments
 * @param {string} [settings.electron] Electron's binary
 * @param {Record<string, string>} [settings.env]
 * @param {'inherit' | 'pipe'} [settings.output]
 */
export function startApplication({
  dataFolder,
  addresses,
  rest = [],
  electron,
  env,
  output = 'inherit',
}) {
  const { main, pc, passport, publicKey, voice } = addresses
  const args = [
    ...(electron ? [] : [join(repository, 'build', 'local', 'shell.cjs')]),
    repository,
    `--user-data-dir=${dataFolder}`,
    `--platform=${[main, pc, passport, publicKey].filter(Boolean).join(',')}`,
    ...rest,
  ]
  return startChild(electron ?? process.execPath, args, {
    stdio: ['ignore', output, output],
    env: {
      ...process.env,
      ZV_LOCAL_ENGINES: join(repository, 'build', 'local', 'engines'),
      ZV_LOCAL_PLATFORM: main,
      ZV_LOCAL_VOICE: JSON.stringify(voice),
      ...env,
    },
  })
}
