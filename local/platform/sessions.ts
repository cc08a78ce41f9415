import { createHash, randomBytes } from 'node:crypto'
import type { SignInData } from '#common/channels/sign-in'
import type { State } from './state'

const SHORT_TOKEN_LIFE = 2 * 60 * 60

/** Signs a device in. The state keeps its tokens only as hashes. */
export function openSession(state: State, uid: number, bizType = 0): SignInData {
  const longToken = newToken()
  const longTokenId = 1 + Math.max(0, ...Object.values(state.sessions).map((s) => s.longTokenId))
  state.sessions[hash(longToken)] = { uid, longTokenId, shortToken: '', expiresAt: 0 }
  return renewSession(state, longToken, bizType) as SignInData
}

/** Hands out a new short token; nothing for a long token that is not known, or no longer. */
export function renewSession(
  state: State,
  longToken: string,
  bizType: number,
): SignInData | undefined {
  const session = state.sessions[hash(longToken)]
  if (!session) return undefined
  const shortToken = newToken()
  session.shortToken = hash(shortToken)
  session.expiresAt = now() + SHORT_TOKEN_LIFE
  return {
    long_token: longToken,
    jwt_token: newToken(),
    short_token: {
      uid: session.uid,
      biz_type: bizType,
      short_token: shortToken,
      client_type: 1,
      long_token_id: session.longTokenId,
      expire_in: session.expiresAt,
    },
  }
}

export function closeSession(state: State, longToken: string): void {
  delete state.sessions[hash(longToken)]
}

/** Clients send the short token joined with ids by "_"; here it is found among its parts. */
export function userOfToken(state: State, token: string): number | undefined {
  const parts = new Set(token.split('_').map(hash))
  const isMeant = ({ shortToken, expiresAt }: State['sessions'][string]) =>
    parts.has(shortToken) && expiresAt > now()
  return Object.values(state.sessions).find(isMeant)?.uid
}

const newToken = () => randomBytes(16).toString('hex')
const hash = (token: string) => createHash('sha256').update(token).digest('hex')
const now = () => Math.floor(Date.now() / 1000)
