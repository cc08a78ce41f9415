import type { IdentityGroupItem } from '../../channels/identity-groups/identities'

const [TO_TOP, BETWEEN, TO_END] = [1, 2, 3]

/** The order once a group has taken another's place, and how the server is told. */
export function toMove(groups: readonly IdentityGroupItem[], from: string, to: string) {
  const find = (id: string) => groups.findIndex((group) => group.identityGroupId === id)
  const [start, end] = [find(from), find(to)]
  const order = groups.toSpliced(start, 1).toSpliced(end, 0, ...groups.slice(start, start + 1))
  const preDiyGid = end === 0 ? '0' : (order[end - 1]?.identityGroupId ?? '0')
  const nextDiyGid = order[end + 1]?.identityGroupId ?? '0'
  const type = end === 0 ? TO_TOP : end === groups.length - 1 ? TO_END : BETWEEN
  return { order, fields: { currentDiyGid: from, preDiyGid, nextDiyGid, type } }
}
