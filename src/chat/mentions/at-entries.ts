import { AT_USER_TYPE, type AtUserRecord } from './mention-requests'

/** Whoever isn't a member or a group. */
export const isSpecial = ({ userType }: AtUserRecord) =>
  userType === AT_USER_TYPE.everybody || userType === AT_USER_TYPE.groups

/** Everybody and the identity groups stand before the members. */
export const sortAtEntries = (entries: readonly AtUserRecord[]): AtUserRecord[] => [
  ...entries.filter(isSpecial),
  ...entries.filter((entry) => !isSpecial(entry)),
]

function weightOf(initial = ''): number {
  if (initial === '#') return 27
  return /^[A-Z]$/.test(initial) ? initial.charCodeAt(0) - 64 : 0
}

/** The initials that begin with each entry; an entry out of order stays under the current one. */
export function headersOf(entries: readonly AtUserRecord[]): (string | undefined)[] {
  let current = 0
  return entries.map(({ categoryName }) => {
    const weight = weightOf(categoryName)
    if (weight <= current) return undefined
    current = weight
    return categoryName
  })
}
