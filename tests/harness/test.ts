import { test as base } from 'vitest'
import { type Application, type StartOptions, startApplication } from './application'
import { startPlatform } from './platform'
import { signIn } from './sign-in'

/**
 * The tests of one file share a platform and an application, which start with the first test that
 * asks for them: `const page = await signIn(lin)` is all that most tests need. A start costs as much
 * as dozens of clicks. A test that needs one of its own, or more, has `start`; they end with it.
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
  .extend('signIn', { scope: 'file' }, async ({ platform, app }) => {
    return (uid: number) => signIn(app, platform, uid)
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
