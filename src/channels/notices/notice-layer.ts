import type { Observable, Subscription } from 'rxjs'
import type { EnumBizType } from '#common/biz-types'
import type { SystemNotice } from '../../im/im-observables'
import type { NoticeActions, NoticeRule } from './notice-rules'

interface Environment {
  noticesOf: (type: EnumBizType) => Observable<SystemNotice>
  actions: NoticeActions
  isAbout: (notice: SystemNotice, about: NonNullable<NoticeRule['about']>) => boolean
}

const SHORTEST_WAIT = 1000
const SPREAD = 10_000

/** Follows the system notices that its rules name, from now until it ends. */
export class NoticeLayer {
  readonly #subscriptions: Subscription[]
  /** At most one refresh of each type waits. */
  readonly #waiting = new Map<number, ReturnType<typeof setTimeout>>()

  constructor(rules: readonly NoticeRule[], { noticesOf, actions, isAbout }: Environment) {
    let isReplay = true
    this.#subscriptions = rules.map((rule) =>
      noticesOf(rule.type).subscribe((notice) => {
        // What was told before has been acted on, or the data loaded since has it.
        if (isReplay || (rule.about && !isAbout(notice, rule.about))) return
        const act = () => rule.act(actions, notice)
        if (rule.delayed) this.#delay(rule.type, act)
        else act()
      }),
    )
    isReplay = false
  }

  end(): void {
    for (const subscription of this.#subscriptions) subscription.unsubscribe()
    for (const timer of this.#waiting.values()) clearTimeout(timer)
  }

  #delay(type: number, act: () => void) {
    clearTimeout(this.#waiting.get(type))
    this.#waiting.set(type, setTimeout(act, SHORTEST_WAIT + Math.floor(Math.random() * SPREAD)))
  }
}
