import { getSetting } from '../services/settings'
import type { ImClient } from './im-client'
import type { ClientEvent } from './im-proxy'

/** The IM service's client for web pages, as far as this page uses it. */
export interface WebClient extends ImClient {
  login(user: { userID: string; userSig: string }): Promise<unknown>
  logout(): Promise<unknown>
  on(name: string, listener: (event: ClientEvent) => void): unknown
}

export async function loadWebClient(): Promise<WebClient> {
  throw new Error(getSetting('TIM_APP_ID'))
}
