import type {} from '#bridge/globals'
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
  const standIn = await globalThis.createWebChat?.()
  if (standIn) return standIn
  const [{ default: service }, { default: uploads }] = await Promise.all([
    import('@tencentcloud/chat'),
    import('tim-upload-plugin'),
  ])
  const client = service.create({ SDKAppID: Number(getSetting('TIM_APP_ID')) })
  client.setLogLevel(Number(getSetting('TIM_CONSOLE_LEVEL')))
  client.registerPlugin({ 'tim-upload-plugin': uploads })
  return client as unknown as WebClient
}
