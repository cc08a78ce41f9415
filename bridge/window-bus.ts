import { type BroadcastAction, type BusMessages, WINDOW_BUS } from '#common/ipc/window-bus'
import { call, listen } from './host-link'

type MessageType = keyof BusMessages

type Message<Type extends MessageType> = BroadcastAction & { payload: BusMessages[Type] }

interface Delivery {
  message: BroadcastAction
  isOwnAnswer: boolean
}

/** As long as the host waits for a page. */
const ANSWER_TIME = 10_000

let lastRequest = 0

/** The page's end of the message bus between the host and this window. */
export class WindowBroadcastRenderer {
  #deliveries = new EventTarget()
  #windowId: Promise<number> | undefined
  /** What completes this end's own open requests, by their ids. */
  readonly #requests = new Map<string, (answer: unknown) => void>()

  constructor() {
    listen(WINDOW_BUS.BroadcastRendererExchangeChannel, (message) => this.#deliver(message))
  }

  getWindowId(): Promise<number> {
    this.#windowId ??= call(WINDOW_BUS.GetWindowId).catch((error) => {
      this.#windowId = undefined
      throw error
    })
    return this.#windowId
  }

  on<Type extends MessageType>(type: Type, listener: (message: Message<Type>) => void) {
    return this.#subscribe(type, ({ message }) => listener(message as Message<Type>))
  }

  /** Completes when the host has handed the message to its listeners. */
  async sendMessage<Type extends MessageType>(
    type: Type,
    payload: BusMessages[Type],
    invokeId = '',
  ): Promise<void> {
    await this.#send(type, payload, invokeId, await this.getWindowId())
  }

  /** Completes with the answer's payload, and fails when none comes in time. */
  async invoke<Type extends MessageType>(type: Type, payload: BusMessages[Type]): Promise<unknown> {
    const invokeId = `${Date.now()}_${++lastRequest}`
    let timer: ReturnType<typeof setTimeout> | undefined
    try {
      return await new Promise((resolve, reject) => {
        this.#requests.set(invokeId, resolve)
        timer = setTimeout(() => reject(new Error(`"${type}" got no answer`)), ANSWER_TIME)
        this.sendMessage(type, payload, invokeId).catch(reject)
      })
    } finally {
      clearTimeout(timer)
      this.#requests.delete(invokeId)
    }
  }

  /**
   * Answers every message of the type with the handler's result. A handler that fails sends no
   * answer.
   */
  handle<Type extends MessageType>(type: Type, handler: (payload: BusMessages[Type]) => unknown) {
    return this.#subscribe(type, async ({ message, isOwnAnswer }) => {
      // Both ends may handle the type: answering an answer would never end.
      if (isOwnAnswer) return
      const result = await handler(message.payload as BusMessages[Type])
      await this.#send(type, result, message.invokeId, message.senderId)
    })
  }

  offAll() {
    this.#deliveries = new EventTarget()
  }

  async #deliver(message: BroadcastAction) {
    if (message.receiverId !== (await this.getWindowId())) return
    const complete = this.#requests.get(message.invokeId)
    complete?.(message.payload)
    const detail: Delivery = { message, isOwnAnswer: complete !== undefined }
    this.#deliveries.dispatchEvent(new CustomEvent(message.type, { detail }))
  }

  #subscribe(type: string, listener: (delivery: Delivery) => void) {
    const deliveries = this.#deliveries
    const raise = (event: Event) => listener((event as CustomEvent<Delivery>).detail)
    deliveries.addEventListener(type, raise)
    return { off: () => deliveries.removeEventListener(type, raise) }
  }

  #send(type: string, payload: unknown, invokeId: string, receiverId: number) {
    const isInvoke = invokeId !== ''
    const message = { type, receiverId, invokeId, isInvoke, payload }
    return call(WINDOW_BUS.BroadcastMainExchangeChannel, message)
  }
}
