import { hasOwnType } from './bodies'
import type { PreparedRequest } from './prepared-request'

/** Equal for equal requests. One with files equals only itself: their bytes aren't compared. */
export function getRequestHashId(request: PreparedRequest): string {
  const { method, address, query, body, headers, config } = request
  const content = hasOwnType(body) ? numberOf(body) : String(body)
  return JSON.stringify([method, address, query, content, [...headers], config.options])
}

const numbers = new WeakMap<object, number>()
let lastNumber = 0

function numberOf(body: object): number {
  const number = numbers.get(body) ?? ++lastNumber
  numbers.set(body, number)
  return number
}
