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
  const waiting = new Map<string, { timer: ReturnType<typeof setTimeout>; join: Join<Result> }>()
  return ({ options: { debounce }, getRequestHashId, next }) => {
    if (!debounce) return undefined
    const key = getRequestHashId()
    const earlier = waiting.get(key)
    clearTimeout(earlier?.timer)
    return new Promise((resolve) => {
      const join: Join<Result> = (result) => {
        earlier?.join(result)
        resolve(result)
      }
      const timer = setTimeout(() => {
        waiting.delete(key)
        join(next())
      }, debounce)
      waiting.set(key, { timer, join })
    })
  }
}

type Join<Result> = (result: Promise<Result>) => void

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
