/*
 * Runs the window's end of the bus against a fake host and checks delivery, answering and
 * timeouts. What the bus sends is recorded in a list, and what the host would broadcast is fed
 * straight into the listener that the bus registers. Since the bus handles each message only after
 * an asynchronous look-up of its id, the tests let pending promises run out before they look at
 * results.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { type BroadcastAction, type OutgoingBroadcast, WINDOW_BUS } from '#common/ipc/window-bus'
import { WindowBroadcastRenderer } from './window-bus'

const OWN_ID = 7

/**
 * The global has to be in place before the bus is constructed, because the constructor registers
 * the listener that `hear` then points to.
 */
function openBus(windowId: Promise<number> = Promise.resolve(OWN_ID)) {
  const sent: OutgoingBroadcast[] = []
  const askedForId = vi.fn()
  let hear = (_event: object, _message: BroadcastAction) => {}
  vi.stubGlobal('hostChannel', {
    on(_channel: string, listener: typeof hear) {
      hear = listener
    },
    async invoke(channel: string, message: OutgoingBroadcast) {
      if (channel !== WINDOW_BUS.GetWindowId) return { ok: true, value: void sent.push(message) }
      askedForId()
      return { ok: true, value: await windowId }
    },
  })
  const tell = (type: string, payload: unknown, fields: Partial<BroadcastAction> = {}) => {
    // Without an invokeId this is a plain message, the same rule by which the bus sets isInvoke
    // when sending.
    const invokeId = fields.invokeId ?? ''
    const isInvoke = invokeId !== ''
    hear({}, { type, payload, receiverId: OWN_ID, senderId: OWN_ID, invokeId, isInvoke, ...fields })
  }
  return { bus: new WindowBroadcastRenderer(), sent, askedForId, tell }
}

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('messages wait for the look-up of the own id and then arrive in order', async () => {
  let answerId = (_id: number) => {}
  const id = new Promise<number>((resolve) => {
    answerId = resolve
  })
  const { bus, askedForId, tell } = openBus(id)
  const heard: unknown[] = []
  const { off } = bus.on('onMessageUpdate', ({ payload }) => heard.push(payload))

  tell('onMessageUpdate', ['first'])
  // Addressed to 8 while the window is 7, so it must be missing from the result.
  tell('onMessageUpdate', ['of another page'], { receiverId: OWN_ID + 1 })
  tell('onMessageUpdate', ['second'])
  await settle()
  expect(heard).toEqual([])

  answerId(OWN_ID)
  await settle()
  expect(heard).toEqual([['first'], ['second']])
  // Three messages share one look-up, because the bus keeps the promise and not just its result.
  expect(askedForId).toHaveBeenCalledOnce()

  off()
  tell('onMessageUpdate', ['third'])
  await settle()
  expect(heard).toHaveLength(2)
})

test('a request completes with its own answer, which is not taken for a request', async () => {
  const { bus, sent, tell } = openBus()
  bus.handle('onCancel', () => 'handled')
  const answer = bus.invoke('onCancel', 'question')
  await settle()
  // Emptying the list leaves only what the handler sends for the check at the end.
  const [request] = sent.splice(0)
  expect(request).toMatchObject({ payload: 'question', isInvoke: true, receiverId: OWN_ID })

  // No open request has this id, so it counts as a request and reaches the handler.
  tell('onCancel', 'for somebody else', { invokeId: 'other' })
  tell('onCancel', 'answer', { invokeId: request?.invokeId })
  expect(await answer).toBe('answer')
  await settle()
  expect(sent).toMatchObject([{ payload: 'handled', invokeId: 'other', isInvoke: true }])
})

test('a request that nothing answers fails', async () => {
  vi.useFakeTimers()
  const { bus } = openBus()
  // The expectation is attached before the clock moves, so the rejection never goes unhandled.
  const failure = expect(bus.invoke('onCancel', {})).rejects.toThrow('"onCancel" got no answer')
  await vi.runAllTimersAsync()
  await failure
})

/**
 * An immediate runs only after the queued promise callbacks, so deliveries under way get finished.
 */
const settle = () => new Promise((resolve) => setImmediate(resolve))
