import { useInsertionEffect, useRef, useState } from 'react'

interface Saving<Value> {
  /** What the server has, as far as is known while nothing is being saved. */
  value: Value
  /** What the server has by now, where others change it too. Nothing is saved where that fails. */
  load?: () => Promise<Value>
  /** Whether the server accepts it. */
  save: (value: Value) => Promise<boolean>
  show: (value: Value) => void
}

/**
 * Saves of one value that may change faster than the server answers. They go one after another, also
 * when their place has closed, and what is shown in the end is what was accepted last.
 */
export class Saves<Value> {
  readonly #look: () => Saving<Value>
  #accepted!: Value
  #last: Promise<unknown> = Promise.resolve()
  #waiting = 0
  #wishes = 0

  /** `look` gives the newest of each. */
  constructor(look: () => Saving<Value>) {
    this.#look = look
  }

  get isIdle(): boolean {
    return this.#waiting === 0
  }

  /** Shows the value at once, as switches do. Like `change` it tells whether it was accepted. */
  set(value: Value): Promise<boolean> {
    const saved = this.#add(() => value, 1)
    this.#look().show(value)
    return saved
  }

  /** Makes the new value from the last accepted one, and shows it once it is accepted. */
  change(make: (accepted: Value) => Value): Promise<boolean> {
    return this.#add(make, 0)
  }

  #add(make: (accepted: Value) => Value, wishes: 0 | 1): Promise<boolean> {
    if (this.isIdle) this.#accepted = this.#look().value
    this.#waiting += 1
    this.#wishes += wishes
    const saved = this.#last.then(async () => {
      const isAccepted = await this.#save(make).catch(() => false)
      this.#waiting -= 1
      this.#wishes -= wishes
      // What the user wishes meanwhile is shown already.
      if (this.#wishes === 0) this.#look().show(this.#accepted)
      return isAccepted
    })
    this.#last = saved
    return saved
  }

  async #save(make: (accepted: Value) => Value): Promise<boolean> {
    const { load, save } = this.#look()
    if (load) this.#accepted = await load()
    const value = make(this.#accepted)
    const isAccepted = await save(value)
    if (isAccepted) this.#accepted = value
    return isAccepted
  }
}

export function useSaves<Value>(saving: Saving<Value>): Saves<Value> {
  const newest = useRef(saving)
  useInsertionEffect(() => {
    newest.current = saving
  })
  const [saves] = useState(() => new Saves<Value>(() => newest.current))
  return saves
}
