import type { FastifyRequest } from 'fastify'
import { Refusal, SIGN_IN_NEEDED } from './envelope'
import { userOfToken } from './sessions'
import type { State } from './state'

/** Who calls, by the token in the request's headers; nobody while signed out. */
export const callerOf = (state: State, { headers }: FastifyRequest): number | undefined =>
  userOfToken(state, String(headers.token))

export function signedInCaller(state: State, request: FastifyRequest): number {
  const uid = callerOf(state, request)
  if (uid === undefined) throw new Refusal(SIGN_IN_NEEDED, '请先登录')
  return uid
}
