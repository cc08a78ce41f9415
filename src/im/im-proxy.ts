import { firstValueFrom } from 'rxjs'
import { LatestStream } from '../services/latest-stream'
import type { ImClient } from './im-client'
import { IM_SDK_STATE, type IM_SDK_TYPE } from './im-constants'

/** The sign-in as both clients need it. Tokens and signature are secrets. */
export interface IMLoginParams {
  userID: string
  userSig: string
  userHashID: string
  nickname: string
  avatar: string
  did: string
  shortToken: string
  jwtToken: string
  clientType: string
}

export interface ClientEvent {
  name: string
  data: unknown
}

/** What the page tells of where the user is. */
export interface UIEvent {
  type: string
  data: object
}

/** One of the two ways to the IM service: its client, and whether that is ready. */
export abstract class IMProxy {
  abstract readonly imType: IM_SDK_TYPE
  readonly stateIM$ = new LatestStream<IM_SDK_STATE>()
  protected client: ImClient | undefined

  get im(): ImClient {
    if (!this.client) throw new Error('获取IMSDK实例失败')
    return this.client
  }

  abstract on(name: string, listener: (event: ClientEvent) => void): void
  abstract login(params: IMLoginParams): Promise<void>
  abstract clearSdk(): Promise<void>

  /** Waits until the client has said for the first time whether it is ready. */
  async safeRequest<Reply>(request: (im: ImClient) => Promise<Reply>): Promise<Reply> {
    const state = await firstValueFrom(this.stateIM$)
    if (state === IM_SDK_STATE.FAILED) throw new Error('聊天服务未连接')
    return request(this.im)
  }
}
