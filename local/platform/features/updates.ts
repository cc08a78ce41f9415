/*
 * Plays the server that clients ask for updates. One route describes the version on offer with the
 * size and checksum of its installer, the other sends that installer. Both make the bytes from the
 * version alone, so they agree without a stored file.
 */
import { createHash } from 'node:crypto'
import { defaults } from '#common/config/table'
import { version as runningVersion } from '../../../package.json'
import type { Feature } from '../hosts'
import { anyone } from '../signed-requests'

const FEED = new URL(defaults.UPDATE_URL).pathname
/**
 * A request for latest-mac.yml is told of a zip; any other suffix, or none, falls back to exe.
 */
const ENDINGS: Record<string, string> = { '-mac': 'zip' }

/** Stands in for an installer: it has a size and a sum, and installs nothing. */
const installer = (version: string) => Buffer.from(`The installer of version ${version}\n`)

const sum = (file: Buffer) => createHash('sha512').update(file).digest('base64')

/** Where installed clients look for new versions. */
export const updates: Feature = {
  main(host, platform) {
    host.get<{ Params: { system: string } }>(
      `${FEED}/latest:system(.*).yml`,
      anyone,
      ({ params: { system } }, reply) => {
        // For a damaged offer the feed carries the sum of a single zero byte, so a client that
        // compares it with the download finds a mismatch.
        const { version, isDamaged } = platform.offeredUpdate ?? { version: runningVersion }
        const file = installer(version)
        const name = `${defaults.EXECUTABLE_NAME}-${version}.${ENDINGS[system] ?? 'exe'}`
        const feed = {
          version,
          files: [
            { url: name, sha512: sum(isDamaged ? Buffer.alloc(1) : file), size: file.length },
          ],
          releaseDate: new Date().toISOString(),
        }
        // Every JSON text is YAML.
        return reply.type('text/yaml').send(JSON.stringify(feed))
      },
    )
    host.get<{ Params: { version: string } }>(
      `${FEED}/${defaults.EXECUTABLE_NAME}-:version(\\d+\\.\\d+\\.\\d+).:ending(exe|zip)`,
      anyone,
      ({ params: { version } }, reply) =>
        reply.type('application/octet-stream').send(installer(version)),
    )
  },
}
