import type { RequestOptions } from './types'

export interface MiddlewareContext<Result> {
  options: RequestOptions
  abort: AbortController
  /** Equal for equal requests. */
  getRequestHashId(): string
  /** The rest of the way, and what came of it. */
  next(): Promise<Result>
}

/** Takes part in a request, or gives back nothing to let it pass. */
export type Middleware<Result> = (context: MiddlewareContext<Result>) => Promise<Result> | undefined

/** Of equal requests that follow each other closely only the last is sent, for all of them. */
export function createDebounceMiddleware<Result>(): Middleware<Result> {
  interface Wait {
    timer: ReturnType<typeof setTimeout>
    share(result: Promise<Result>): void
  }
  const waiting = new Map<string, Wait>()
  return ({ options: { debounce }, getRequestHashId, next }) => {
    if (!debounce) return undefined
    const key = getRequestHashId()
    const replaced = waiting.get(key)
    clearTimeout(replaced?.timer)
    return new Promise((resolve) => {
      const share = (result: Promise<Result>) => {
        resolve(result)
        replaced?.share(result)
      }
      const send = () => {
        waiting.delete(key)
        share(next())
      }
      waiting.set(key, { timer: setTimeout(send, debounce), share })
    })
  }
}

/** Equal requests that are on their way together are sent once. */
export function createDistinctMiddleware<Result>(): Middleware<Result> {
  const inFlight = new Map<string, Promise<Result>>()
  return ({ options: { distinct }, getRequestHashId, next }) => {
    if (!distinct) return undefined
    const key = getRequestHashId()
    const running = inFlight.get(key) ?? next().finally(() => inFlight.delete(key))
    inFlight.set(key, running)
    return running
  }
}

/** Gives a request up when it takes too long. */
export function timeoutMiddleware<Result>({
  options: { timeout },
  abort,
  next,
}: MiddlewareContext<Result>): Promise<Result> | undefined {
  if (!timeout) return undefined
  const timer = setTimeout(() => abort.abort(), timeout)
  return next().finally(() => clearTimeout(timer))
}
