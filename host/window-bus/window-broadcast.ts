import type { WebContents } from 'electron'
import { type BroadcastAction, type BusMessages, WINDOW_BUS } from '#common/ipc/window-bus'
import { answer, tell } from '../ipc/answer'
import { logger } from '../logs/logger'

type Type = keyof BusMessages
type Listener = (message: BroadcastAction) => void

const ANSWER_TIME = 10_000

/** The host's end of the bus. Every listener hears one page only, and is gone with it. */
export class WindowBroadcast {
  #listeners = new WeakMap<WebContents, Map<string, Set<Listener>>>()
  #handled = new WeakMap<WebContents, Set<string>>()
  /** Ids of the host's own requests that the page has not answered. */
  readonly #asked = new Set<string>()
  #requests = 0

  /** A page's message counts as its own, whatever sender it names. */
  answerPages() {
    answer(WINDOW_BUS.GetWindowId, ({ webContents }) => webContents.id)
    answer(WINDOW_BUS.BroadcastMainExchangeChannel, ({ webContents }, message) => {
      const { id } = webContents
      // Both ends may handle the type: answering an answer would never end.
      const isInvoke = message.isInvoke && !this.#asked.delete(message.invokeId)
      const listeners = this.#listeners.get(webContents)?.get(message.type) ?? []
      for (const listener of [...listeners]) {
        listener({ ...message, isInvoke, senderId: id, receiverId: id })
      }
    })
  }

  on<T extends Type>(page: WebContents, type: T, listener: (payload: BusMessages[T]) => void) {
    return this.#listen(page, type, ({ payload }) => listener(payload as BusMessages[T]))
  }

  once<T extends Type>(page: WebContents, type: T, listener: (payload: BusMessages[T]) => void) {
    const subscription = this.on(page, type, (payload) => {
      subscription.off()
      listener(payload)
    })
    return subscription
  }

  sendMessage<T extends Type>(
    page: WebContents | undefined,
    type: T,
    payload: BusMessages[T],
    invokeId = '',
  ) {
    if (page) this.#send(page, type, payload, invokeId)
  }

  /** Asks the page. Fails when the window closes first, or nothing answers in time. */
  invoke<T extends Type>(page: WebContents, type: T, payload: BusMessages[T]): Promise<unknown> {
    const invokeId = `${Date.now()}_${++this.#requests}`
    this.#asked.add(invokeId)
    return new Promise((resolve, reject) => {
      const end = () => {
        clearTimeout(timer)
        page.off('destroyed', onClosed)
        answers.off()
      }
      const fail = (reason: string) => {
        end()
        reject(new Error(`"${type}" got no answer: ${reason}`))
      }
      const onClosed = () => fail('the window was closed')
      const timer = setTimeout(() => fail('the page took too long'), ANSWER_TIME)
      const answers = this.#listen(page, type, (message) => {
        if (message.invokeId !== invokeId) return
        end()
        resolve(message.payload)
      })
      page.once('destroyed', onClosed)
      this.#send(page, type, payload, invokeId)
    })
  }

  /** Answers the page's requests of this type. One that fails gets no answer. */
  handle<T extends Type>(
    page: WebContents,
    type: T,
    handler: (payload: BusMessages[T]) => unknown,
  ) {
    const handled = this.#handled.get(page) ?? new Set()
    if (handled.has(type)) {
      throw new Error(`The handler of ${type} has been registered at ${page.id}`)
    }
    this.#handled.set(page, handled.add(type))
    const subscription = this.#listen(page, type, async ({ isInvoke, invokeId, payload }) => {
      if (!isInvoke) return
      try {
        this.#send(page, type, await handler(payload as BusMessages[T]), invokeId)
      } catch (error) {
        logger.error(`[bus] ${type}`, error)
      }
    })
    return {
      off: () => {
        handled.delete(type)
        subscription.off()
      },
    }
  }

  offAll() {
    this.#listeners = new WeakMap()
    this.#handled = new WeakMap()
  }

  #listen(page: WebContents, type: string, listener: Listener) {
    const types = this.#listeners.get(page) ?? new Map<string, Set<Listener>>()
    this.#listeners.set(page, types)
    const listeners = types.get(type) ?? new Set()
    types.set(type, listeners.add(listener))
    return { off: () => void listeners.delete(listener) }
  }

  #send(page: WebContents, type: string, payload: unknown, invokeId: string) {
    const { id } = page
    const isInvoke = invokeId !== ''
    const message = { type, receiverId: id, senderId: id, invokeId, isInvoke, payload }
    tell(page, WINDOW_BUS.BroadcastRendererExchangeChannel, message)
  }
}

export const broadcast = new WindowBroadcast()
