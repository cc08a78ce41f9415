interface Entry {
  fn: (...values: never) => void
  context: unknown
  once: boolean
}

/** What a listener is called with: the event's payload first. */
type Values<Payload> = [payload: Payload, ...more: unknown[]]

/** `Events` gives the payload of each event by its name. */
export class EventEmitter<Events extends object> {
  readonly events = new Map<keyof Events, Entry[]>()

  /** Answers whether anybody listened. Listeners that come or go meanwhile make no difference. */
  emit<Name extends keyof Events>(name: Name, ...values: Partial<Values<Events[Name]>>): boolean {
    const entries = this.events.get(name)
    if (!entries) return false
    for (const entry of entries) {
      if (entry.once) this.#filter(name, (other) => other !== entry)
      entry.fn.apply(entry.context, values as never)
    }
    return true
  }

  on<Name extends keyof Events>(
    name: Name,
    fn: (...values: Values<Events[Name]>) => void,
    context: unknown = this,
    once = false,
  ): this {
    if (typeof fn !== 'function') throw new TypeError('The listener must be a function')
    this.events.set(name, [...(this.events.get(name) ?? []), { fn, context, once }])
    return this
  }

  once<Name extends keyof Events>(
    name: Name,
    fn: (...values: Values<Events[Name]>) => void,
    context?: unknown,
  ): this {
    return this.on(name, fn, context, true)
  }

  /** Removes what fits everything given: all listeners of all events where nothing is. */
  off<Name extends keyof Events>(
    name?: Name,
    fn?: (...values: Values<Events[Name]>) => void,
    context?: unknown,
    once?: boolean,
  ): this {
    if (name === undefined) this.events.clear()
    else if (!fn) this.events.delete(name)
    else {
      const fits = (entry: Entry) =>
        entry.fn === fn && (!once || entry.once) && (!context || entry.context === context)
      this.#filter(name, (entry) => !fits(entry))
    }
    return this
  }

  #filter(name: keyof Events, isKept: (entry: Entry) => boolean) {
    const kept = (this.events.get(name) ?? []).filter(isKept)
    if (kept.length > 0) this.events.set(name, kept)
    else this.events.delete(name)
  }
}
