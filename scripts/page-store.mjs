/** @typedef {import('playwright-core').Page} Page */
/** @typedef {{ dispatch(action: object): void, getState(): any, subscribe(listener: () => void): void }} PageStore */

/**
 * The store of the main window's page, which the page keeps to itself: React knows it as a property
 * of its outermost component.
 * @returns {Promise<import('playwright-core').JSHandle<PageStore>>}
 */
export const pageStore = (/** @type {Page} */ page) =>
  page.evaluateHandle(() => {
    const root = /** @type {any} */ (globalThis).document.getElementById('root')
    const key = Object.keys(root).find((name) => name.startsWith('__reactContainer')) ?? ''
    let part = root[key]
    while (part && !part.memoizedProps?.store) part = part.child
    if (!part) throw new Error('The page has no store')
    return part.memoizedProps.store
  })
