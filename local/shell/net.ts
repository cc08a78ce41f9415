import { type ClientRequest, request as requestHttp } from 'node:http'
import { request as requestHttps } from 'node:https'

/** Node's own requests, which have all that callers here use of Electron's. */
export const net = {
  request: ({ session: _, ...options }: Electron.ClientRequestConstructorOptions): ClientRequest =>
    (options.protocol === 'http:' ? requestHttp : requestHttps)(options as object),
}
