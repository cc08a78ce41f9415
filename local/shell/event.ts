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
