import { Readable } from 'node:stream'
import { setTimeout as wait } from 'node:timers/promises'
import type { FastifyInstance } from 'fastify'
import type { Envelope } from './envelope'

export type Outcome = { status: number } | { envelope: Envelope } | 'cut'

interface Plan<Effect> {
  path: string
  times: number
  effect: Effect
}

/** What tests ordered for the next calls of a path. A delay and an outcome may meet in one call. */
export class Faults {
  #delays: Plan<() => Promise<unknown>>[] = []
  readonly #held = new Map<string, () => void>()
  #outcomes: Plan<Outcome>[] = []

  delay(path: string, times: number, milliseconds: number): void {
    this.#delays.push({ path, times, effect: () => wait(milliseconds) })
  }

  /** The next call of the path gets no answer before `release`, which lets go all that are held. */
  hold(path: string): void {
    const earlier = this.#held.get(path)
    const released = new Promise<void>((resolve) =>
      this.#held.set(path, () => {
        earlier?.()
        resolve()
      }),
    )
    this.#delays.push({ path, times: 1, effect: () => released })
  }

  release(path: string): void {
    this.#held.get(path)?.()
    this.#held.delete(path)
  }

  answer(path: string, times: number, outcome: Outcome): void {
    this.#outcomes.push({ path, times, effect: outcome })
  }

  /** Uses up what was ordered for a call of this path. */
  take(path: string): {
    delay?: (() => Promise<unknown>) | undefined
    outcome?: Outcome | undefined
  } {
    return { delay: take(this.#delays, path), outcome: take(this.#outcomes, path) }
  }

  clear(): void {
    for (const path of this.#held.keys()) this.release(path)
    this.#delays = []
    this.#outcomes = []
  }

  applyTo(host: FastifyInstance): void {
    const toCut = new WeakSet<object>()
    host.addHook('preHandler', async (request, reply) => {
      if (request.url.startsWith('/local/')) return
      const { delay, outcome } = this.take(request.url)
      await delay?.()
      if (outcome === 'cut') toCut.add(request)
      else if (outcome && 'status' in outcome) return reply.code(outcome.status).send()
      else if (outcome) return reply.send(outcome.envelope)
    })
    host.addHook('onSend', async (request, reply, payload) => {
      if (!toCut.has(request)) return payload
      reply.removeHeader('content-length')
      return Readable.from(firstHalf(payload))
    })
  }
}

/** The plan of the longest standing that fits, used up by one call. */
function take<Effect>(plans: Plan<Effect>[], url: string): Effect | undefined {
  const plan = plans.find(({ path, times }) => times > 0 && url.startsWith(path))
  if (plan) plan.times -= 1
  return plan?.effect
}

/** The call has done its work, but its caller loses the connection in the middle of the answer. */
async function* firstHalf(payload: unknown) {
  const bytes = Buffer.from(typeof payload === 'string' || Buffer.isBuffer(payload) ? payload : ' ')
  yield bytes.subarray(0, Math.ceil(bytes.length / 2))
  throw new Error('Cut on order')
}
