import { type ObservedValueOf, ReplaySubject, Subject, type Subscription } from 'rxjs'
import type { Streams } from './stream-names'

type StreamName = keyof Streams

/** Named event streams, by which services and components meet without holding each other. */
export class StreamServices {
  readonly #StreamMap = new Map<StreamName, Subject<unknown>>()

  /**
   * With replay, a stream that doesn't exist yet will hand its last value to late subscribers. One
   * that exists keeps its kind.
   */
  getStream<Name extends StreamName>(name: Name, replay = 0): Streams[Name] {
    let stream = this.#StreamMap.get(name)
    if (!stream) {
      stream = replay > 0 ? new ReplaySubject(1) : new Subject()
      this.#StreamMap.set(name, stream)
    }
    return stream as Streams[Name]
  }

  /** Every publication arrives, one without a value too. */
  subscribe<Name extends StreamName>(
    name: Name,
    handler: (value: ObservedValueOf<Streams[Name]>) => void,
    { replay = 0 } = {},
  ): Subscription {
    const stream: unknown = this.getStream(name, replay)
    return (stream as Subject<ObservedValueOf<Streams[Name]>>).subscribe(handler)
  }

  /**
   * Ends the stream for all its subscribers, or every stream where none is named.
   * @offered
   */
  unsubscribe(name?: StreamName): this {
    const names = name === undefined ? [...this.#StreamMap.keys()] : [name]
    for (const ended of names) {
      this.#StreamMap.get(ended)?.complete()
      this.#StreamMap.delete(ended)
    }
    return this
  }
}
