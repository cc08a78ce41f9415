/** @typedef {import('playwright-core').Page} Page */
/** @typedef {{ dispatch(action: object): void, getState(): any, subscribe(listener: () => void): void }} PageStore */

/**
 * The store of the main window's page, which the page keeps to itself: React knows it as a property
 * of its outermost component. Waits for the router, which stands there once the store has what was
 * kept: nobody can do anything before.
 * @returns {Promise<import('playwright-core').JSHandle<PageStore>>}
 */
export const pageStore = (/** @type {Page} */ page) =>
  page.waitForFunction(
    () => {
      const root = /** @type {any} */ (globalThis).document.getElementById('root')
      const key = Object.keys(root ?? {}).find((name) => name.startsWith('__reactContainer')) ?? ''
      let part = root?.[key]
      let store
      while (part && !part.memoizedProps?.router) {
        store ??= part.memoizedProps?.store
        part = part.child
      }
      return part && store
    },
    undefined,
    { polling: 20 },
  )
