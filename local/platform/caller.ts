import type { FastifyRequest } from 'fastify'
import { Refusal, SIGN_IN_NEEDED } from './envelope'
import { userOfToken } from './sessions'
import type { Account, State } from './state'

/** The account whose token the client's call carries. */
export function callerOf({ headers }: FastifyRequest, state: State): Account {
  const account = state.accounts[userOfToken(state, String(headers.token)) ?? 0]
  if (!account) throw new Refusal(SIGN_IN_NEEDED, '请先登录')
  return account
}
