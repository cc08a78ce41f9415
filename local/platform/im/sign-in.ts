import * as v from 'valibot'
import { sessionOfToken } from '../sessions'
import type { State } from '../state'
import type { RequestValue, SignInEnd } from './protocol'
import { requestValues } from './request-values'

type SignIn = RequestValue<'signIn'> & { uid: number; session: string }

/**
 * Whom an engine may sign in or go on with, or why it may not. A sign-in outlives its short token and
 * goes on while the device is signed in.
 */
export function checkSignIn(state: State, value: unknown): SignIn | SignInEnd {
  const { success, output: signIn } = v.safeParse(requestValues.signIn, value)
  if (!success) return 'expired'
  const { hashId, token, resume } = signIn
  const latest = resume && Object.values(state.chatSignIns).find(({ id }) => id === resume.signInId)
  if (resume && !latest) return 'kicked'
  const session = latest?.session ?? sessionOfToken(state, token)
  const uid = state.sessions[session]?.uid
  const isOwn = uid !== undefined && state.accounts[uid]?.hashUid === hashId
  return isOwn ? { ...signIn, uid, session } : 'expired'
}
