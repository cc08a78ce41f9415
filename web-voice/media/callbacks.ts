type Callbacks<Names> = { [Name in keyof Names]: (...values: never[]) => void }

/** One callback for each name, called on its owner. A later one takes the place of the earlier. */
export class CallbackSlots<Slots extends Callbacks<Slots>> {
  readonly #slots = new Map<keyof Slots, { obj: unknown; cb: Slots[keyof Slots] }>()

  set<Name extends keyof Slots>(name: Name, obj: unknown, cb: Slots[Name]): void {
    this.#slots.set(name, { obj, cb })
  }

  /** Whether there was somebody to call. */
  call<Name extends keyof Slots>(name: Name, ...values: Parameters<Slots[Name]>): boolean {
    const slot = this.#slots.get(name)
    slot?.cb.apply(slot.obj, values)
    return !!slot
  }

  clear(): void {
    this.#slots.clear()
  }
}
