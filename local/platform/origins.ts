import type { FastifyInstance } from 'fastify'
import { Refusal } from './envelope'
import type { Addresses, HostName } from './hosts'

export const applicationOrigins: readonly string[] = ['https://app.zvpages.test', 'zvpages://app']

const MISDIRECTED = 421

/**
 * Any site can give its own name this machine's address, and its pages would then count as pages of
 * the platform. Only this machine is "localhost": by that name the main site stands for a stranger's.
 */
export function refuseOtherNames(host: FastifyInstance, name: HostName, addresses: Addresses) {
  host.addHook('onRequest', async (request, reply) => {
    const asked = `http://${request.headers.host}`
    if (asked === addresses[name]) return
    if (name === 'main' && asked === addresses.main.replace('127.0.0.1', 'localhost')) return
    return reply.code(MISDIRECTED).send(new Refusal(MISDIRECTED, '请求的主机名有误').envelope)
  })
}

/** Lets the application's pages read answers, with cookies; pages of any other origin can't. */
export function allowOrigins(host: FastifyInstance, origins: readonly string[]): void {
  host.addHook('onRequest', async (request, reply) => {
    const { origin } = request.headers
    reply.header('vary', 'Origin')
    if (!origin || !origins.includes(origin)) return
    reply.header('access-control-allow-origin', origin)
    reply.header('access-control-allow-credentials', 'true')
    if (request.method !== 'OPTIONS') return
    const wanted = request.headers['access-control-request-headers']
    if (wanted) reply.header('access-control-allow-headers', wanted)
    reply.header('access-control-allow-methods', 'GET, POST, PUT, DELETE')
    reply.header('access-control-max-age', '600')
    return reply.code(204).send()
  })
}

const FOREIGN_PAGE = 403

/** The passport serves browsers on its own pages only, and the application has to look like one. */
export function refuseForeignPages(host: FastifyInstance, addresses: Addresses): void {
  host.addHook('preHandler', async ({ headers: { origin, referer = '' } }) => {
    if (origin && !referer.startsWith(`${addresses.passport}/`)) {
      throw new Refusal(FOREIGN_PAGE, '请在登录页面操作')
    }
  })
}
