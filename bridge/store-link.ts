interface PageStore {
  dispatch(action: { type: string; payload?: unknown }): unknown
  getState(): unknown
}

type Callback = () => void

/** The page's own operation: runs the callback once its store is restored. */
type WhenStoreReady = (callback: Callback, flag: false) => void

/** The way from the bridge to the store of its page, which the page hands over at its start. */
export class StoreLink {
  #store: PageStore | undefined
  #whenPageStoreReady: WhenStoreReady | undefined
  #waiting: Callback[] = []

  register(page: { store: PageStore; whenStoreReady: WhenStoreReady }) {
    this.#store = page.store
    this.#whenPageStoreReady = page.whenStoreReady
    for (const callback of this.#waiting.splice(0)) page.whenStoreReady(callback, false)
  }

  whenStoreReady(callback: Callback) {
    if (this.#whenPageStoreReady) this.#whenPageStoreReady(callback, false)
    else this.#waiting.push(callback)
  }

  dispatch(action: { type: string; payload?: unknown }) {
    if (!this.#store) throw new Error('dispatch must be run in whenStoreReady')
    return this.#store.dispatch(action)
  }

  getState() {
    return this.#store?.getState()
  }
}

export const storeLink = new StoreLink()
