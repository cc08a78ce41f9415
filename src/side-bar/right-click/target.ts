/** What a right click in the side bar can hit, by the `data-role` of its element, with its number in analytics. */
const ROLES = { subchannel: 1, group: 2, subchannellist: 3, channelavatar: 4 } as const

type Role = keyof typeof ROLES

export interface RightClickTarget {
  role: Role
  code: number
  /** Of the room or the group. */
  id?: string
}

/** The innermost marked element around what was clicked. */
export function findTarget(clicked: EventTarget | null): RightClickTarget | undefined {
  const element = clicked instanceof Element ? clicked.closest<HTMLElement>('[data-role]') : null
  const role = element?.dataset.role as Role | undefined
  if (!element || !role || !(role in ROLES)) return undefined
  const id = element.dataset.subchannelid ?? element.dataset.groupid
  return { role, code: ROLES[role], ...(id !== undefined && { id }) }
}
