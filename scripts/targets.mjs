import { existsSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const repository = fileURLToPath(new URL('..', import.meta.url)).replace(/[\\/]$/, '')

/**
 * @typedef {object} Target
 * @property {string} name
 * @property {string[]} entries modules, or pages, that the bundle starts from
 * @property {string[]} reads folders whose files may end up in the bundle
 * @property {string} output file of a bundle, for Node or (.js) for a page, or folder of the pages
 * @property {boolean} [isSplit] what the bundle imports later lies in files beside it
 */

/** @type {Target[]} */
const targets = [
  {
    name: 'host',
    entries: ['host/main.ts'],
    reads: ['host', 'common'],
    output: 'build/host/main.cjs',
    isSplit: true,
  },
  {
    name: 'preload',
    entries: ['bridge/preload/preload.ts'],
    reads: ['bridge/preload', 'common'],
    output: 'build/preload/preload.cjs',
  },
  {
    name: 'pages',
    entries: ['src/index.html', 'src/subwindow.html', 'src/captcha.html'],
    reads: ['src', 'bridge', 'common', 'resources'],
    output: 'build/pages',
  },
  {
    name: 'shell',
    entries: ['local/shell/main.ts'],
    reads: ['local/shell', 'common'],
    output: 'build/local/shell.cjs',
  },
  {
    name: 'platform',
    entries: ['local/platform/main.ts'],
    reads: ['local', 'common'],
    output: 'build/local/platform.cjs',
  },
  ...['sign', 'input', 'screenshots', 'devtools', 'im', 'voice'].map((engine) => ({
    name: `engine-${engine}`,
    entries: [`local/engines/${engine}.ts`],
    reads: ['local', 'web-voice', 'common'],
    output: `build/local/engines/${engine}.cjs`,
  })),
  // The hidden window in which the voice engine talks.
  {
    name: 'voice-preload',
    entries: ['local/engines/voice/preload.ts'],
    reads: ['local/engines/voice'],
    output: 'build/local/engines/voice-preload.cjs',
  },
  {
    name: 'voice-page',
    entries: ['local/engines/voice/page.ts'],
    reads: ['local/engines/voice', 'web-voice', 'common'],
    output: 'build/local/engines/voice-page.js',
  },
]

/** The targets of these names, or all; one whose entry isn't written yet is left out. */
export function findTargets(/** @type {string[]} */ ...names) {
  const unknown = names.filter((name) => !targets.some((target) => target.name === name))
  if (unknown.length > 0) {
    const known = targets.map((target) => target.name).join(', ')
    throw new Error(`No such build target: ${unknown.join(', ')}. There are ${known}.`)
  }
  return targets
    .filter((target) => names.length === 0 || names.includes(target.name))
    .map((target) => ({
      ...target,
      entries: target.entries.filter((entry) => existsSync(join(repository, entry))),
    }))
    .filter((target) => target.entries.length > 0)
}

export const isSource = (/** @type {string} */ path) => !/\.test\.tsx?$/.test(path)

/** Every file that a change of may change a bundle, with its folder. */
export function* sourceFiles(/** @type {string} */ folder) {
  for (const entry of readdirSync(folder, { withFileTypes: true, recursive: true })) {
    if (entry.isFile() && isSource(entry.name)) yield join(entry.parentPath, entry.name)
  }
}
