import { createHash, randomBytes } from 'node:crypto'
import type { State } from './state'

/** Signs a device in and answers its short token, which the state keeps only as a hash. */
export function openSession(state: State, uid: number): string {
  const token = randomBytes(16).toString('hex')
  state.sessions[hash(token)] = { uid }
  return token
}

/** Clients send the short token joined with ids by "_"; here it is found among its parts. */
export function userOfToken(state: State, token: string): number | undefined {
  return token
    .split('_')
    .map((part) => state.sessions[hash(part)]?.uid)
    .find((uid) => uid !== undefined)
}

const hash = (token: string) => createHash('sha256').update(token).digest('hex')
