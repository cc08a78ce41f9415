import type { FastifyInstance } from 'fastify'

export const applicationOrigins: readonly string[] = ['https://app.zvpages.test', 'zvpages://app']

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
