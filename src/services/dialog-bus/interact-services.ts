import { type Observable, Subject } from 'rxjs'
import type { InteractEvent, InteractEvents } from './events'

type DataOf<Type extends keyof InteractEvents> = undefined extends InteractEvents[Type]
  ? []
  : [data: InteractEvents[Type]]

/**
 * Opens and closes the dialogs, which are mounted once and stay hidden until an event asks for
 * them. Nothing is kept for those that listen later.
 */
export class InteractServices {
  readonly #event$ = new Subject<InteractEvent>()

  emit<Type extends keyof InteractEvents>(type: Type, ...[data]: DataOf<Type>): void {
    this.#event$.next({ type, data } as InteractEvent)
  }

  get$(): Observable<InteractEvent> {
    return this.#event$
  }
}
