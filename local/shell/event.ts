export function createEvent(): Electron.Event
export function createEvent<Params extends object>(params: Params): Electron.Event<Params>
export function createEvent(params: object = {}): Electron.Event {
  const event = {
    ...params,
    defaultPrevented: false,
    preventDefault() {
      event.defaultPrevented = true
    },
  }
  return event
}

/** For a listener's failure: the application hears of it, and what called the listener goes on. */
export function throwLater(error: unknown): void {
  setImmediate(() => {
    throw error
  })
}
