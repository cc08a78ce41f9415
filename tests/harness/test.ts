import { test as base } from 'vitest'
import { Application, type StartOptions, startApplication } from './application'
import { type Platform, startPlatform } from './platform'
import { forgetAll, signIn, signOut, tidyUp } from './sign-in'

interface Shared {
  platform: Platform
  app?: Application
  /** The second client. */
  other?: Application
}

/** Applications that an earlier test has worked with. */
const used = new WeakSet<Application>()

/**
 * All tests that a worker runs share a platform and an application, which start with the first test
 * that asks for them. A start costs as much as dozens of clicks, so nearly every test should begin
 * with `const page = await signIn(lin)`, or `signOut()`: the main window's page as after a start,
 * whatever the test before it left behind. Each file begins with the platform's first day and an
 * application that remembers nothing.
 *
 * `meet(ye)` is the page of somebody else's application, `app.restart()` ends the shared one and
 * starts it again on its data. Only a test that needs an application of its own, such as one of
 * another system, starts it with `start`; it ends with the test.
 */
export const test = base
  // biome-ignore lint/correctness/noEmptyPattern: the pattern tells vitest that it needs nothing
  .extend('shared', { scope: 'worker' }, async ({}, { onCleanup }) => {
    // Each file has modules of its own, so that only the process remembers what the last one had.
    const worker = globalThis as { shared?: Shared }
    if (worker.shared) return worker.shared
    const shared: Shared = { platform: await startPlatform() }
    onCleanup(async () => {
      await Promise.all([shared.app?.end(), shared.other?.end()])
      await shared.platform.end()
    })
    worker.shared = shared
    return shared
  })
  .extend('platform', { scope: 'file' }, async ({ shared }) => {
    const apps = [shared.app, shared.other].filter((app) => app !== undefined)
    const beginnings = await Promise.all(apps.map(forgetAll))
    await shared.platform.beginAnew()
    await Promise.all(beginnings.map((begin) => begin()))
    for (const app of apps) used.delete(app)
    return shared.platform
  })
  // biome-ignore lint/correctness/noEmptyPattern: the pattern tells vitest that it needs nothing
  .extend('marks', { auto: true }, async ({}, { onCleanup }) => {
    onCleanup(() => {
      for (const app of Application.running) used.add(app)
    })
    return used
  })
  .extend('app', { scope: 'file' }, async ({ shared, platform }) => {
    shared.app ??= await startApplication({ platform })
    Application.running.add(shared.app)
    return shared.app
  })
  .extend('tidyApp', async ({ app }) => {
    if (used.has(app)) await tidyUp(app)
    return app
  })
  .extend('signIn', async ({ platform, tidyApp }) => {
    return (uid: number) => signIn(tidyApp, platform, uid)
  })
  .extend('signOut', async ({ tidyApp }) => {
    return () => signOut(tidyApp)
  })
  .extend('meet', async ({ shared, platform }, { onCleanup }) => {
    // Whoever was met may be the next test's user, who would be told of two computers.
    onCleanup(async () => void (shared.other && (await signOut(shared.other))))
    return async (uid: number) => {
      if (shared.other) await tidyUp(shared.other)
      shared.other ??= await startApplication({ platform })
      Application.running.add(shared.other)
      return signIn(shared.other, platform, uid)
    }
  })
  .extend('start', async ({ platform }, { onCleanup }) => {
    const started: Application[] = []
    onCleanup(async () => void (await Promise.all(started.map((app) => app.end()))))
    return async (options: Partial<StartOptions> = {}) => {
      const app = await startApplication({ platform, ...options })
      started.push(app)
      if (options.uid) await signIn(app, platform, options.uid)
      return app
    }
  })
