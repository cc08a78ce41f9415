import { type Observable, Subject } from 'rxjs'
import type { InteractEvent, InteractEvents } from './events'

type DataOf<Type extends keyof InteractEvents> = undefined extends InteractEvents[Type]
  ? []
  : [data: InteractEvents[Type]]

/**
 * Opens and closes the dialogs, which are mounted once and stay hidden until an event asks for
 * them. Only what is asked before they are mounted waits for them.
 */
export class InteractServices {
  readonly #event$ = new Subject<InteractEvent>()
  #early: InteractEvent[] | undefined = []

  emit<Type extends keyof InteractEvents>(type: Type, ...[data]: DataOf<Type>): void {
    const event = { type, data } as InteractEvent
    // What closes them all takes back what was asked, and isn't for what opens later.
    if (type === 'DESTORY_ALL') this.#early &&= []
    else this.#early?.push(event)
    this.#event$.next(event)
  }

  /** The dialogs listen from now on. */
  dialogsAreMounted(): void {
    const early = this.#early ?? []
    this.#early = undefined
    for (const event of early) this.#event$.next(event)
  }

  get$(): Observable<InteractEvent> {
    return this.#event$
  }
}
