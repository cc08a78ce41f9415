import * as v from 'valibot'
import type { RequestValue, SignInEnd } from '#common/im/protocol'
import type { Platform } from '../hosts'
import { sessionOfToken } from '../sessions'
import type { ImPath } from './paths'
import { requestValues } from './request-values'
import { sessionOfSignature } from './signatures'

type SignIn = RequestValue<'signIn'> & { uid: number; session: string }

/**
 * Whom a client may sign in or go on with, or why it may not. A sign-in outlives its short token and
 * goes on while the device is signed in.
 */
export function checkSignIn(
  { secrets, state }: Pick<Platform, 'secrets' | 'state'>,
  path: ImPath,
  value: unknown,
): SignIn | SignInEnd {
  const { success, output: signIn } = v.safeParse(requestValues.signIn, value)
  if (!success) return 'expired'
  const { hashId, token, signInId } = signIn
  const latest = Object.values(state.chatSignIns[path]).find(({ id }) => id === signInId)
  if (signInId && !latest) return 'kicked'
  const findSession = () =>
    path === 'web' ? sessionOfSignature(state, secrets, token) : sessionOfToken(state, token)
  const session = latest?.session ?? findSession()
  const uid = state.sessions[session]?.uid
  const isOwn = uid !== undefined && state.accounts[uid]?.hashUid === hashId
  return isOwn ? { ...signIn, uid, session } : 'expired'
}
