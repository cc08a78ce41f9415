import { defaultLogger } from '../log/page-log'
import { LatestLoad } from '../services/latest-load'
import { keepTrying } from '../timing/keep-trying'
import { IM_SDK_TYPE } from './im-constants'
import { type ClientEvent, type IMLoginParams, IMProxy } from './im-proxy'
import { loadWebClient, type WebClient } from './web-client'

/** The way through the IM service's web client, which is loaded for the first sign-in. */
export class TimProxy extends IMProxy {
  readonly imType = IM_SDK_TYPE.tim
  readonly #listeners: [name: string, listener: (event: ClientEvent) => void][] = []
  readonly #logins = new LatestLoad()
  #endRetries = () => {}
  #loading: Promise<WebClient> | undefined
  #lastTurn: Promise<unknown> = Promise.resolve()

  on(name: string, listener: (event: ClientEvent) => void) {
    this.#listeners.push([name, listener])
  }

  /** Keeps trying until it succeeds, or until another sign-in or a sign-out takes its place. */
  async login({ userHashID: userID, userSig }: IMLoginParams): Promise<void> {
    this.#endRetries()
    const isWanted = this.#logins.start()
    const enter = () =>
      this.#inTurn(async () => {
        const client = await this.#load()
        if (isWanted()) await client.login({ userID, userSig })
      })
    try {
      await enter()
    } catch (error) {
      defaultLogger.error('The IM web client signed nobody in', error)
      if (!isWanted()) return
      const end = keepTrying(() =>
        enter().then(
          () => end(),
          () => {},
        ),
      )
      this.#endRetries = end
    }
  }

  async clearSdk() {
    this.#logins.end()
    this.#endRetries()
    this.stateIM$.forget()
    if (!this.#loading) return
    await this.#inTurn(async () => {
      try {
        await (await this.#load()).logout()
      } catch (error) {
        defaultLogger.warn('The IM web client signed nobody out', error)
      }
      // It has said meanwhile that it isn't ready, which is no news for the next user.
      this.stateIM$.forget()
    })
  }

  /** A sign-in and a sign-out at the same time would end in either. */
  #inTurn<Value>(task: () => Promise<Value>): Promise<Value> {
    const outcome = this.#lastTurn.then(task)
    this.#lastTurn = outcome.catch(() => {})
    return outcome
  }

  #load(): Promise<WebClient> {
    this.#loading ??= loadWebClient().then(
      (client) => {
        for (const [name, listener] of this.#listeners) client.on(name, listener)
        this.client = client
        return client
      },
      (error) => {
        this.#loading = undefined
        throw error
      },
    )
    return this.#loading
  }
}
