import { createSelector } from '@reduxjs/toolkit'
import type { RootState } from '../start/create-store'
import type { ListedMember } from './member-list'

type Section = RootState['memberListStore']['groupList'][number]

export type MemberRow =
  | { kind: 'header'; key: string; name: string }
  | { kind: 'member'; key: string; member: ListedMember; section: Section }

type MemberEntry = Extract<MemberRow, { kind: 'member' }>

/** Thousands of them stay as they are when a page joins them. */
const knownRows = new WeakMap<ListedMember, MemberEntry>()

function toRow(member: ListedMember, section: Section): MemberEntry {
  const known = knownRows.get(member)
  if (known?.section === section) return known
  const key = toRowKey(section.groupId, member.hashUid)
  const row: MemberEntry = { kind: 'member', key, member, section }
  knownRows.set(member, row)
  return row
}

const toRowKey = (groupId: number | string, hashUid: string) => `${groupId}-${hashUid}`

/** The list from top to bottom. Sections without members aren't there. */
export const selectMemberRows = createSelector(
  [
    ({ memberListStore }: RootState) => memberListStore.groupList,
    ({ memberListStore }: RootState) => memberListStore.dataSource,
  ],
  (sections, membersOf): MemberRow[] =>
    sections.flatMap((section) => {
      const { groupId, name } = section
      const members = membersOf[groupId] ?? []
      const rows = members.map((member) => toRow(member, section))
      if (rows.length === 0 || !name) return rows
      return [{ kind: 'header', key: String(groupId), name }, ...rows]
    }),
)
