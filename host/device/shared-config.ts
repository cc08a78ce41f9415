import { EventEmitter } from 'node:events'
import { isAdministrator } from './administrator'

/** What the whole process knows about how it was started; "onConfigChange" follows every setter. */
export class SharedConfig extends EventEmitter<{ onConfigChange: [SharedConfig] }> {
  #isAdmin = isAdministrator()
  #isOpenedByPCClient = false

  get isAdmin() {
    return this.#isAdmin
  }

  get isOpenedByPCClient() {
    return this.#isOpenedByPCClient
  }

  /** @offered */
  setIsAdmin(flag: boolean) {
    this.#isAdmin = flag
    this.emit('onConfigChange', this)
  }

  setIsOpenedByPCClient(flag: boolean) {
    this.#isOpenedByPCClient = flag
    this.emit('onConfigChange', this)
  }
}

export const sharedConfig = new SharedConfig()
