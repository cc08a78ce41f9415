import { MSG_AT_IDENTITY_GROUP } from '#common/engines/im-records'

/** The signed-in user's, by channel, as the page tells the host. */
export const myIdentityGroups = new Map<number, readonly string[]>()

export const isMyGroup = (mentionId: string): boolean =>
  [...myIdentityGroups.values()].flat().some((id) => mentionId === MSG_AT_IDENTITY_GROUP + id)
