import type { FastifyReply } from 'fastify'
import type { Addresses } from './hosts'

/**
 * Sets a cookie of the passport host. It names its domain, under which the application stores it
 * once more for requests from its pages.
 */
export function setPassportCookie(
  reply: FastifyReply,
  { passport }: Addresses,
  { name, value, seconds }: { name: string; value: string; seconds: number },
): void {
  const { hostname } = new URL(passport)
  const text = `${name}=${value}; Domain=${hostname}; Path=/; Max-Age=${seconds}; HttpOnly`
  reply.header('set-cookie', text)
}
