import { createHash, randomBytes } from 'node:crypto'
import type { SignInData } from '#common/ipc/sign-in'
import type { ShortToken, State } from './state'

const SHORT_TOKEN_LIFE = 2 * 60 * 60

/** Signs a device in. The state keeps its tokens only as hashes. */
export function openSession(state: State, uid: number, bizType = 0): SignInData {
  const longToken = newToken()
  const longTokenId = 1 + Math.max(0, ...Object.values(state.sessions).map((s) => s.longTokenId))
  state.sessions[hash(longToken)] = { uid, longTokenId }
  return renewSession(state, longToken, bizType) as SignInData
}

/**
 * Hands out new tokens, beside which earlier ones last their time; nothing for a long token that is
 * not known, or no longer.
 */
export function renewSession(
  state: State,
  longToken: string,
  bizType: number,
): SignInData | undefined {
  const session = state.sessions[hash(longToken)]
  if (!session) return undefined
  const shortToken = newToken()
  const jwtToken = newToken()
  const expiresAt = now() + SHORT_TOKEN_LIFE
  forgetTokens(state, isExpired)
  state.shortTokens[hash(shortToken)] = {
    session: hash(longToken),
    jwtToken: hash(jwtToken),
    expiresAt,
  }
  return {
    long_token: longToken,
    jwt_token: jwtToken,
    short_token: {
      uid: session.uid,
      biz_type: bizType,
      short_token: shortToken,
      client_type: 1,
      long_token_id: session.longTokenId,
      expire_in: expiresAt,
    },
  }
}

export function closeSession(state: State, longToken: string): void {
  const session = hash(longToken)
  delete state.sessions[session]
  forgetTokens(state, (token) => token.session === session)
}

/** The account that a call's token stands for. */
export function userOfToken(state: State, token: string): number | undefined {
  return state.sessions[sessionOfToken(state, token)]?.uid
}

/** The key of the token's session; empty where the token isn't valid. */
export const sessionOfToken = (state: State, token: string) =>
  findToken(state, token)?.session ?? ''

/** Whether both are of one device that is signed in. */
export function areTokensValid(state: State, token: string, jwtToken: string): boolean {
  const session = findToken(state, token)?.session
  const jwt = hash(jwtToken)
  return Object.values(state.shortTokens).some(
    (each) => each.session === session && each.jwtToken === jwt,
  )
}

/** Clients send the short token joined with ids by "_"; here it is found among its parts. */
function findToken(state: State, token: string): ShortToken | undefined {
  const found = token.split('_').map((part) => state.shortTokens[hash(part)])
  return found.find((each) => each && !isExpired(each))
}

function forgetTokens(state: State, isOver: (token: ShortToken) => boolean): void {
  for (const [key, token] of Object.entries(state.shortTokens)) {
    if (isOver(token)) delete state.shortTokens[key]
  }
}

const isExpired = ({ expiresAt }: ShortToken) => expiresAt <= now()
const newToken = () => randomBytes(16).toString('hex')
const hash = (token: string) => createHash('sha256').update(token).digest('hex')
const now = () => Math.floor(Date.now() / 1000)
