import type { Observable } from 'rxjs'
import type { EnumBizType } from '#common/biz-types'
import { followNotices } from '../../im/follow-notices'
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
  readonly #ends: (() => void)[]
  /** At most one refresh of each type waits. */
  readonly #waiting = new Map<number, ReturnType<typeof setTimeout>>()

  constructor(rules: readonly NoticeRule[], { noticesOf, actions, isAbout }: Environment) {
    const follow = (rule: NoticeRule) => (notice: SystemNotice) => {
      if (rule.about && !isAbout(notice, rule.about)) return
      const act = () => rule.act(actions, notice)
      if (rule.delayed) this.#delay(rule.type, act)
      else act()
    }
    this.#ends = rules.map((rule) => followNotices({ [rule.type]: follow(rule) }, noticesOf))
  }

  end(): void {
    for (const end of this.#ends) end()
    for (const timer of this.#waiting.values()) clearTimeout(timer)
  }

  #delay(type: number, act: () => void) {
    clearTimeout(this.#waiting.get(type))
    this.#waiting.set(type, setTimeout(act, SHORTEST_WAIT + Math.floor(Math.random() * SPREAD)))
  }
}
