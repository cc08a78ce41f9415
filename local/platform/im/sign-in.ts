import * as v from 'valibot'
import { userOfToken } from '../sessions'
import type { State } from '../state'
import type { RequestValue, SignInEnd } from './protocol'
import { requestValues } from './request-values'

/** Whom an engine may sign in or go on with, or why it may not. */
export function checkSignIn(
  state: State,
  value: unknown,
): (RequestValue<'signIn'> & { uid: number }) | SignInEnd {
  const { success, output: signIn } = v.safeParse(requestValues.signIn, value)
  const uid = success ? userOfToken(state, signIn.token) : undefined
  if (!success || uid === undefined) return 'expired'
  if (state.accounts[uid]?.hashUid !== signIn.hashId) return 'expired'
  const isOver = signIn.resume && signIn.resume.signInId !== state.chatSignIns[uid]
  return isOver ? 'kicked' : { ...signIn, uid }
}
