import { mayTryAgain } from '../messages/may-try-again'
import { Service } from '../signin/service-base'
import { startAppListening } from '../store/app-store'
import { userLeft } from '../store/per-user'
import type { OwnMessage, OwnMessageNews } from './editor-services'

/** What the user has written and no server has stored: it stands in its room whenever he comes back. */
export class UnsentMessages extends Service {
  readonly #byId = new Map<string, OwnMessageNews>()

  constructor() {
    super()
    startAppListening({ actionCreator: userLeft, effect: () => this.#byId.clear() })
  }

  keep(news: OwnMessageNews): void {
    this.#byId.set(String(news.selfMessage.ID), news)
  }

  /** Whether it was still kept. */
  forget = (id: string): boolean => this.#byId.delete(id)

  of = (room: number): OwnMessage[] =>
    [...this.#byId.values()]
      .filter(({ secondChannelId }) => secondChannelId === room)
      .map(({ selfMessage }) => selfMessage)

  /** The user has seen what became of them, and some can't be sent again. */
  leave(room: number): void {
    for (const { ID, status, errorCode } of this.of(room)) {
      if (status === 'fail' && !mayTryAgain({ errorCode })) this.forget(String(ID))
    }
  }
}
