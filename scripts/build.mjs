import { createHash } from 'node:crypto'
import { mkdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { dirname, extname, join, relative } from 'node:path'
import { main, PlainError } from './script.mjs'
import { findTargets, repository, sourceFiles } from './targets.mjs'

/** @typedef {import('./targets.mjs').Target} Target */

const alwaysRead = [
  'package.json',
  'package-lock.json',
  'scripts/build.mjs',
  'scripts/bundle.mjs',
  'scripts/targets.mjs',
]

/** Builds the targets of these names, or all, as far as their sources changed. */
export async function build(/** @type {string[]} */ ...names) {
  const fingerprint = fingerprints()
  const stale = findTargets(...names)
    .map((target) => ({ target, sources: fingerprint(target) }))
    .filter(({ target, sources }) => sources !== readStamp(target))
  if (stale.length === 0) return []
  const { bundle } = await import('./bundle.mjs')
  const results = await Promise.allSettled(
    stale.map(async ({ target, sources }) => {
      // Built aside and moved, so that a running application never reads half a file.
      const aside = join(repository, 'build', `.${target.name}-${process.pid}`)
      try {
        await bundle(target, aside)
        publish(aside, target)
        mkdirSync(dirname(stampFile(target)), { recursive: true })
        writeFileSync(stampFile(target), sources)
      } finally {
        rmSync(aside, { recursive: true, force: true })
      }
    }),
  )
  const failure = results.find((result) => result.status === 'rejected')
  if (failure) throw new PlainError(failure.reason.message)
  return stale.map(({ target }) => target.name)
}

/** Names, sizes and times of all that the target reads: tells in a few ms whether to build. */
function fingerprints() {
  /** @type {Map<string, string>} */
  const known = new Map()
  const ofPath = (/** @type {string} */ path) => {
    const { mtimeMs, size } = statSync(path)
    return `${relative(repository, path)} ${size} ${mtimeMs}\n`
  }
  const ofFolder = (/** @type {string} */ folder) => {
    const files = [...sourceFiles(join(repository, folder))].sort()
    return files.map(ofPath).join('')
  }
  known.set('', alwaysRead.map((file) => ofPath(join(repository, file))).join(''))
  return (/** @type {Target} */ target) => {
    const hash = createHash('sha1')
    for (const folder of ['', ...target.reads]) {
      const listing = known.get(folder) ?? ofFolder(folder)
      known.set(folder, listing)
      hash.update(listing)
    }
    return hash.digest('hex')
  }
}

const stampFile = (/** @type {Target} */ target) => join(repository, 'build', 'stamps', target.name)

function readStamp(/** @type {Target} */ target) {
  try {
    statSync(join(repository, target.output))
    return readFileSync(stampFile(target), 'utf8')
  } catch {
    return undefined
  }
}

const day = 24 * 60 * 60 * 1000

function publish(/** @type {string} */ aside, /** @type {Target} */ target) {
  const isBundle = extname(target.output) !== ''
  const destination = join(repository, isBundle ? dirname(target.output) : target.output)
  const files = [...sourceFiles(aside)].map((file) => relative(aside, file))
  // Pages last: what they load is there by then.
  files.sort((a, b) => Number(a.endsWith('.html')) - Number(b.endsWith('.html')))
  for (const file of files) {
    mkdirSync(dirname(join(destination, file)), { recursive: true })
    renameSync(join(aside, file), join(destination, file))
  }
  if (isBundle) return
  // An application that is running may still load parts of the build it started with.
  for (const file of sourceFiles(destination)) {
    const isOld = Date.now() - statSync(file).mtimeMs > day
    if (isOld && !files.includes(relative(destination, file))) rmSync(file)
  }
}

if (process.argv[1] === import.meta.filename) {
  await main(async () => {
    const start = performance.now()
    const built = await build(...process.argv.slice(2))
    const took = Math.round(performance.now() - start)
    console.log(built.length > 0 ? `Built ${built.join(', ')} in ${took} ms` : 'Nothing changed')
    return 0
  })
}
