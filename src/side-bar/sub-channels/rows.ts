import { isPostType } from '#common/channel-kinds'
import type { SubChannelGroup } from '../../channels/rooms/groups'

export type SideBarRow =
  | { kind: 'group'; id: number; name: string; isFolded: boolean }
  | { kind: 'room'; id: number; groupId: number }

export const toKey = ({ kind, id }: Pick<SideBarRow, 'kind' | 'id'>): string => `${kind} ${id}`

interface Options {
  /** Undefined for a room without a record, which isn't shown. */
  typeOf: (sid: number) => number | undefined
  /** Whoever may order the rooms sees empty groups, to put some there. */
  withEmptyGroups: boolean
}

/** The list as it is drawn: the headers of groups and the rooms of those that are unfolded. */
export function toRows(
  groups: readonly SubChannelGroup[],
  { typeOf, withEmptyGroups }: Options,
): SideBarRow[] {
  return groups.flatMap((group): SideBarRow[] => {
    if (group.sidList.length === 0 && !withEmptyGroups) return []
    const { id, name, foldState: isFolded = false } = group
    const header: SideBarRow[] = id !== 0 && name ? [{ kind: 'group', id, name, isFolded }] : []
    if (isFolded && id !== 0) return header
    const isShown = (sid: number) => {
      const type = typeOf(sid)
      return type !== undefined && !isPostType(type)
    }
    const rooms = group.sidList.filter(isShown).map((sid): SideBarRow => {
      return { kind: 'room', id: sid, groupId: id }
    })
    return [...header, ...rooms]
  })
}
