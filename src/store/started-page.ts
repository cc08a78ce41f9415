let tell = () => {}

/**
 * Fulfilled once the store is restored and knows whether somebody is signed in. Routes that open
 * with the page wait for it.
 */
export const startedPage = new Promise<void>((resolve) => {
  tell = resolve
})

export const pageHasStarted = () => tell()
