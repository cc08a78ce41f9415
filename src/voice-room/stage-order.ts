import { minBy, uniq } from 'es-toolkit'
import { RoleGroupType } from '#common/identity-groups'
import type { VoiceMember } from '../voice/voice-room'

const { GROUP_TYPE_OWNER, GROUP_TYPE_ADMIN, GROUP_TYPE_SUB_ADMIN, GROUP_TYPE_TEAM_OWNER } =
  RoleGroupType
const LEADING: readonly number[] = [
  GROUP_TYPE_OWNER,
  GROUP_TYPE_ADMIN,
  GROUP_TYPE_SUB_ADMIN,
  GROUP_TYPE_TEAM_OWNER,
]

/** First who leads the room, its team owner and the user; then who spoke last. */
export function orderStage(
  uids: readonly number[],
  members: Readonly<Record<string, VoiceMember>>,
  me: number,
): number[] {
  const roleOf = (uid: number) => members[uid]?.identityGroupType ?? 0
  const leading = uids.filter((uid) => LEADING.includes(roleOf(uid)))
  const leader = minBy(leading, roleOf)
  const teamOwner = uids.find((uid) => roleOf(uid) === GROUP_TYPE_TEAM_OWNER)
  const self = uids.find((uid) => uid === me)
  const head = [leader, teamOwner, self].filter((uid) => uid !== undefined)
  const spokeAt = (uid: number) => members[uid]?.lastUnMuteTime ?? 0
  return uniq([...head, ...uids.toSorted((one, other) => spokeAt(other) - spokeAt(one))])
}
