import { filter, firstValueFrom, Subject } from 'rxjs'
import { IM, type IM_SDK_TYPE } from './im-constants'

const UNNOTICED_CUT = 5000

/** Tells lines that are down from those that were only cut for a moment. */
export class NetworkWatch {
  /** A line has been down for too long, and none has come back since. */
  #isBroken = false
  readonly #down = new Set<IM_SDK_TYPE>()
  readonly #pending = new Map<IM_SDK_TYPE, ReturnType<typeof setTimeout>>()
  readonly #back$ = new Subject<IM_SDK_TYPE>()

  /** `onBroken` answers whether it matters that this line is down. */
  constructor(private readonly onBroken: (imType: IM_SDK_TYPE) => boolean) {}

  hear(imType: IM_SDK_TYPE, state: unknown): void {
    if (state === IM.TYPES.NET_STATE_CONNECTED) {
      this.#down.delete(imType)
      this.forgive()
      this.#back$.next(imType)
    } else if (state === IM.TYPES.NET_STATE_DISCONNECTED) {
      this.#down.add(imType)
      if (!this.#isBroken && !this.#pending.has(imType)) this.#wait(imType)
    }
  }

  async whenUp(imType: IM_SDK_TYPE): Promise<void> {
    if (!this.#down.has(imType)) return
    await firstValueFrom(this.#back$.pipe(filter((back) => back === imType)))
  }

  /** Cuts count from now on. */
  forgive(): void {
    for (const timer of this.#pending.values()) clearTimeout(timer)
    this.#pending.clear()
    this.#isBroken = false
  }

  #wait(imType: IM_SDK_TYPE) {
    const confirm = () => {
      this.#pending.delete(imType)
      if (!this.onBroken(imType)) return
      this.forgive()
      this.#isBroken = true
    }
    this.#pending.set(imType, setTimeout(confirm, UNNOTICED_CUT))
  }
}
