import type { FastifyInstance } from 'fastify'
import type { Platform } from './hosts'

const SECOND = 1000

/** For what happens at its time, and not because somebody asks. */
export function everySecond(host: FastifyInstance, { state }: Platform, act: () => void): void {
  // The state comes once all hosts listen.
  const clock = setInterval(() => state.accounts && act(), SECOND)
  host.addHook('onClose', async () => clearInterval(clock))
}
