import { filter, firstValueFrom } from 'rxjs'
import { isChannelId } from '#common/channel-ids'
import { defaultLogger, getIsDebug } from '../log/page-log'
import { getFidByGroupId, getFidByTopicId } from './ids'
import { IM, IM_SDK_STATE, IM_SDK_TYPE } from './im-constants'
import type { ClientEvent, IMLoginParams, IMProxy, UIEvent } from './im-proxy'
import { TimProxy } from './tim-proxy'
import { ZimProxy } from './zim-proxy'

export interface ImEvent extends ClientEvent {
  /** By which way it came. */
  __imType: IM_SDK_TYPE
}

/** By which client a channel is served, as the permissions of its sub-channels tell. */
export interface ChannelWay {
  extFirstChannelId?: number | string
  imType?: number
}

const NATIVE = 1

/** Both ways to the IM service. A channel is served on one of them; the user is signed in on both. */
export class IMManager {
  readonly #native = new ZimProxy()
  readonly #web = new TimProxy()
  readonly #proxies: IMProxy[] = [this.#native, this.#web]
  readonly #firstChannelMap = new Map<number, IM_SDK_TYPE>()
  /** The way of the channel that the user has opened last. */
  imType: IM_SDK_TYPE = IM_SDK_TYPE.zim

  constructor() {
    for (const proxy of this.#proxies) {
      proxy.on(IM.EVENT.SDK_READY, () => proxy.stateIM$.next(IM_SDK_STATE.READY))
      proxy.on(IM.EVENT.SDK_NOT_READY, () => proxy.stateIM$.next(IM_SDK_STATE.FAILED))
    }
  }

  /** Takes the open sub-channel's permissions; the empty record of a failed request changes nothing. */
  setChannelInfo(channel: ChannelWay): void {
    if (!isChannelId(channel.extFirstChannelId)) return
    this.imType = this.noteWay(channel)
    defaultLogger.info('IM way', channel.extFirstChannelId, this.imType)
  }

  /** Takes those of any sub-channel: the user stays where he is. */
  noteWay({ extFirstChannelId, imType }: ChannelWay): IM_SDK_TYPE {
    const way = imType === NATIVE ? IM_SDK_TYPE.zim : IM_SDK_TYPE.tim
    this.#firstChannelMap.set(Number(extFirstChannelId), way)
    return way
  }

  knowsWayOf(fid: number | string): boolean {
    return this.#firstChannelMap.has(Number(fid))
  }

  /**
   * The way that serves the group, topic or conversation of this id. While that isn't known the native
   * one answers, which every user has first. Without an id it is the current way.
   */
  getIM(id?: string): IMProxy {
    if (id === undefined) return this.getIMByType(this.imType)
    const fid = getFidByTopicId(id) || getFidByGroupId(id)
    return this.getIMByType(this.#firstChannelMap.get(fid) ?? IM_SDK_TYPE.zim)
  }

  getIMByType(imType: IM_SDK_TYPE): IMProxy {
    return imType === IM_SDK_TYPE.zim ? this.#native : this.#web
  }

  /** Tells what either client tells, but that it isn't ready only once neither is. */
  on(name: string, listener: (event: ImEvent) => void): void {
    // A line for each message takes longer than the message.
    const isTraced = getIsDebug()
    for (const proxy of this.#proxies) {
      proxy.on(name, (event) => {
        if (isTraced) defaultLogger.debug('IM event', proxy.imType, name)
        if (name === IM.EVENT.SDK_NOT_READY && !this.#haveAllFailed()) return
        listener({ ...event, __imType: proxy.imType })
      })
    }
  }

  /**
   * Signs in on both ways and answers for the native one: the web client keeps trying for itself,
   * and channels that it serves wait for it.
   */
  login(params: IMLoginParams): Promise<void> {
    this.#web.login(params)
    return this.#native.login(params)
  }

  /** Waits for the current way. */
  async whenReady(): Promise<void> {
    const isReady = (state: IM_SDK_STATE) => state === IM_SDK_STATE.READY
    await firstValueFrom(this.getIM().stateIM$.pipe(filter(isReady)))
  }

  async clearSdk(): Promise<void> {
    await Promise.all(this.#proxies.map((proxy) => proxy.clearSdk()))
  }

  sendUIEvent(event: UIEvent): Promise<void> {
    return this.#native.hearUIEvent(event)
  }

  #haveAllFailed() {
    return this.#proxies.every(({ stateIM$ }) => stateIM$.value === IM_SDK_STATE.FAILED)
  }
}
