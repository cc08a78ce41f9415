import { on } from 'node:events'
import { setTimeout } from 'node:timers/promises'
import { startApplication } from './application.mjs'
import { build } from './build.mjs'
import { endChild, exitCode } from './children.mjs'
import { prepareShell } from './install.mjs'
import { openPlatform } from './platform.mjs'
import { main, whenInterrupted } from './script.mjs'
import { readSettings } from './settings.mjs'
import { findTargets } from './targets.mjs'

const buildBundles = () =>
  build(...findTargets().flatMap(({ name }) => (name === 'pages' ? [] : name)))

await main(async () => {
  const settings = readSettings(process.argv.slice(2))
  const electron = prepareShell()
  const { servePages } = await import('./bundle.mjs')
  const [{ server, origin, address }] = await Promise.all([servePages(), buildBundles()])
  const changes = on(server.watcher, 'all')

  let platform = await openPlatform({ ...settings, origin })
  /** @type {import('node:child_process').ChildProcess} */
  let application
  whenInterrupted(() => endChild(application))
  for (;;) {
    application = startApplication({
      ...settings,
      addresses: platform.addresses,
      electron,
      env: { ZV_PAGE_SERVER: address },
    })
    const reason = await Promise.race([exitCode(application), rebuild(changes)])
    if (typeof reason === 'number') {
      await Promise.all([platform.close(), server.close()])
      return reason
    }
    console.log(`Rebuilt ${reason.join(', ')}. Starting again …`)
    await endChild(application)
    if (reason.includes('platform')) {
      await platform.close()
      platform = await openPlatform({ ...settings, origin })
    }
  }
})

/** Waits for a change that went into a bundle, and gives the names of the targets. */
async function rebuild(/** @type {AsyncIterator<unknown>} */ changes) {
  for (;;) {
    await changes.next()
    // Editors and version control change several files at once.
    await setTimeout(50)
    try {
      const built = await buildBundles()
      if (built.length > 0) return built
    } catch (error) {
      console.error(error instanceof Error ? error.message : error)
    }
  }
}
