import type { FastifyReply } from 'fastify'
import type { Addresses } from './hosts'

/**
 * Sets a cookie of the passport host. It names its domain, under which the application stores it
 * once more for requests from its pages.
 */
export function setPassportCookie(
  reply: FastifyReply,
  addresses: Addresses,
  { name, value, seconds }: { name: string; value: string; seconds: number },
): void {
  setCookie(reply, addresses, `${name}=${value}`, `Max-Age=${seconds}`)
}

export function deletePassportCookie(
  reply: FastifyReply,
  addresses: Addresses,
  name: string,
): void {
  setCookie(reply, addresses, `${name}=`, 'Expires=Thu, 01 Jan 1970 00:00:00 GMT')
}

function setCookie(reply: FastifyReply, { passport }: Addresses, pair: string, end: string) {
  const { hostname } = new URL(passport)
  reply.header('set-cookie', `${pair}; Domain=${hostname}; Path=/; ${end}; SameSite=Lax; HttpOnly`)
}
