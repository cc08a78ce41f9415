import { on } from 'node:events'
import { setTimeout } from 'node:timers/promises'
import { startApplication } from './application.mjs'
import { build } from './build.mjs'
import { endChild, exitCode } from './children.mjs'
import { prepareShell } from './install.mjs'
import { openPlatform, printAccount } from './platform.mjs'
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
  printAccount(platform, settings.dataFolder)
  /** @type {Promise<'interrupt'>} */
  const interrupt = new Promise((resolve) => whenInterrupted(() => resolve('interrupt')))
  for (;;) {
    const change = rebuild(changes)
    const application = startApplication({
      ...settings,
      addresses: platform.addresses,
      electron,
      env: { ZV_PAGE_SERVER: address },
    })
    let reason = await Promise.race([exitCode(application), change, interrupt])
    if (typeof reason === 'number' && reason > 0) {
      console.log('The application has failed. It starts again with the next change.')
      reason = await Promise.race([change, interrupt])
    }
    await endChild(application)
    if (!Array.isArray(reason)) {
      await Promise.all([platform.close(), server.close()])
      return 0
    }
    console.log(`Rebuilt ${reason.join(', ')}. Starting again …`)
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
