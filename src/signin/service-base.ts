import type { AppDispatch, AppStore, RootState } from '../start/create-store'
import { getStore } from '../store/app-store'
import { selectLoginUserId } from './my-user-info'

/** What the page's services need of its store, which must exist by the time they use it. */
export abstract class Service {
  protected get store(): AppStore {
    return getStore()
  }

  protected getState(): RootState {
    return this.store.getState()
  }

  protected get dispatch(): AppDispatch {
    return this.store.dispatch
  }

  /** The signed-in user's id, as text or number. */
  protected get currentUid(): string | number {
    return selectLoginUserId(this.getState())
  }
}
