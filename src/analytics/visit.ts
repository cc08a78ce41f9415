import { parseJson } from '../text/json'
import { type StreamDot, toActionText } from './dot-record'

interface Kept {
  v: unknown
  /** Lifetime and expiry in milliseconds, for what is forgotten when it isn't read. */
  x?: number
  e?: number
}

const VISIT_LIFE = 30 * 60 * 1000

/** Holds what the storage doesn't take. */
const memory = new Map<string, string>()

function read(name: string): unknown {
  const key = `zvsv2_cache.${name}`
  const kept = parseJson(memory.get(key) ?? localStorage.getItem(key)) as Kept | undefined
  if (!kept) return undefined
  if (kept.x === undefined) return kept.v
  if (Number(kept.e) < Date.now()) return undefined
  write(name, kept.v, kept.x)
  return kept.v
}

function write(name: string, value: unknown, life?: number) {
  const key = `zvsv2_cache.${name}`
  const times = life === undefined ? {} : { x: life, e: Date.now() + life }
  const written = JSON.stringify({ v: value, ...times })
  try {
    localStorage.setItem(key, written)
    memory.delete(key)
  } catch {
    memory.set(key, written)
  }
}

/** One id for all dots of a visit, which ends when half an hour passes without any. */
export function visitOf(deviceId: string): string {
  const visits = read('sid') as Record<string, string> | undefined
  const known = visits?.[`${deviceId}_`]
  if (known?.length === 14) return known
  const [random = 0] = crypto.getRandomValues(new Uint32Array(1))
  const id = `${1000 + (random % 8999)}${Math.floor(Date.now() / 1000)}`
  write('sid', { [`${deviceId}_`]: id }, VISIT_LIFE)
  return id
}

/** What the user did before this; from now on, this. */
export function exchangePreviousAction(dot: StreamDot): string {
  const previous = (read('pac') as string | undefined) ?? ''
  if (dot.e === 1 || dot.e === 2) write('pac', toActionText(dot))
  return previous
}
