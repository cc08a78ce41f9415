import { Observable, Subject } from 'rxjs'

/** Hands its latest value to late subscribers as well, until it is told to forget that. */
export class LatestStream<Value> extends Observable<Value> {
  readonly #changes = new Subject<Value>()
  #latest: { value: Value } | undefined

  constructor() {
    super((subscriber) => {
      if (this.#latest) subscriber.next(this.#latest.value)
      return this.#changes.subscribe(subscriber)
    })
  }

  get value(): Value | undefined {
    return this.#latest?.value
  }

  next(value: Value): void {
    this.#latest = { value }
    this.#changes.next(value)
  }

  /** Those who have subscribed stay. */
  forget(): void {
    this.#latest = undefined
  }
}
