import {
  debounceTime,
  defer,
  delay,
  fromEvent,
  map,
  type Observable,
  of,
  take,
  throttleTime,
} from 'rxjs'

interface Pace {
  debounce?: number
  throttle?: number
}

/** Streams of window events that the whole page shares. */
export class EventDataCenter {
  readonly #eventObs = new WeakMap<EventTarget, Map<string, Observable<Event>>>()

  /** @offered */
  readonly resize = this.register(window, 'resize', { debounce: 100 })
  /** @offered */
  readonly click = this.register(document.body, 'click', { debounce: 100 })
  /** @offered */
  readonly mousemove = this.register(document.body, 'mousemove', { debounce: 100 })

  /**
   * Comes once to every subscriber: at once when the page is loaded, else shortly after.
   * @offered
   */
  readonly load: Observable<void> = defer(() =>
    document.readyState === 'complete'
      ? of(undefined)
      : fromEvent(window, 'load').pipe(
          take(1),
          delay(16),
          map(() => undefined),
        ),
  )

  /** The first call for a target's event sets its pace, in milliseconds. */
  register(target: EventTarget, name: string, { debounce, throttle }: Pace = {}) {
    const streams = this.#eventObs.get(target) ?? new Map<string, Observable<Event>>()
    this.#eventObs.set(target, streams)
    let stream = streams.get(name)
    if (!stream) {
      stream = fromEvent(target, name)
      if (debounce) stream = stream.pipe(debounceTime(debounce))
      else if (throttle) stream = stream.pipe(throttleTime(throttle))
      streams.set(name, stream)
    }
    return stream
  }

  /** @offered */
  trigger(target: EventTarget, name: string): void {
    target.dispatchEvent(new Event(name))
  }
}
