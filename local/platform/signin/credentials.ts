import { newAccount } from '../new-account'
import type { State } from '../state'

/** A phone number as credentials hold it: "86 13800000001". */
export const toPhone = (areaCode: string, number: string) => `${Number(areaCode)} ${number}`

export function findByPhone({ credentials }: State, phone: string): number | undefined {
  const found = Object.entries(credentials).find(([, each]) => each.phone === phone)
  return found && Number(found[0])
}

/** The account of a nickname or a phone number. Mainland numbers may lack their calling code. */
export function findByName(state: State, name: string): number | undefined {
  const named = Object.values(state.accounts).find(({ nickname }) => nickname === name)
  return named?.uid ?? findByPhone(state, name) ?? findByPhone(state, toPhone('86', name))
}

/** Whoever shows a code for a number that nobody has gets an account. */
export function registerPhone(state: State, phone: string): number {
  const uid = 1 + Math.max(...Object.keys(state.accounts).map(Number))
  state.accounts[uid] = newAccount(uid, `用户${uid}`)
  state.credentials[uid] = { phone }
  return uid
}

/** A number belongs to one account at a time. */
export function bindPhone(state: State, uid: number, phone: string): void {
  const owner = state.credentials[findByPhone(state, phone) ?? uid]
  if (owner) owner.phone = undefined
  state.credentials[uid] = { ...state.credentials[uid], phone }
}
