import { afterEach, test as base } from 'vitest'
import { Application, type StartOptions, startApplication } from './application'
import { startPlatform } from './platform'
import { signIn, signOut, tidyUp } from './sign-in'

/** Applications that an earlier test has worked with. */
const used = new WeakSet<Application>()
afterEach(() => {
  for (const app of Application.running) used.add(app)
})

/**
 * The tests of one file share a platform and an application, which start with the first test that
 * asks for them. A start costs as much as dozens of clicks, so nearly every test should begin with
 * `const page = await signIn(lin)`, or `signOut()`: the main window's page as after a start,
 * whatever the test before it left behind. A test that needs an application of its own, or more
 * than one, starts it with `start`; it ends with the test.
 */
export const test = base
  // biome-ignore lint/correctness/noEmptyPattern: the pattern tells vitest that it needs nothing
  .extend('platform', { scope: 'file' }, async ({}, { onCleanup }) => {
    const platform = await startPlatform()
    onCleanup(async () => void (await platform.end()))
    return platform
  })
  .extend('app', { scope: 'file' }, async ({ platform }, { onCleanup }) => {
    const app = await startApplication({ platform })
    onCleanup(async () => void (await app.end()))
    return app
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
