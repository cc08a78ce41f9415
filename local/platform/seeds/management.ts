/*
 * Gives managers something to look after: a long blacklist at home, a nickname rule for the walks,
 * and fan badges and an admin in the radio channel. The first two are skipped when their channel
 * is absent, but the radio channel must already have been added by discoverable.ts, or this
 * throws.
 */
import { BlacklistOperationSource } from '#common/bans'
import { RoleGroupType } from '#common/identity-groups'
import { crowd } from '../crowd'
import { groupsOf } from '../identity-groups'
import { type Community, DAY, HOUR } from './community'
import { admin, lin } from './people'

const HOME = 6100001
const WALKS = 6100002
const RADIO = '星河电台'
const PATROL = 30010021
const EXCLUDED = 45
const FANS = 12
const levels = [5, 20, 50]
/** Those before them are members somewhere. */
const MEMBERS = 300

const { FRONT_OPERATION, MANAGER_OPERATION, SUPER_OPERATION, AUDIT_OPERATION } =
  BlacklistOperationSource

const operators: [by: number, source: number][] = [
  [lin, FRONT_OPERATION],
  [admin, FRONT_OPERATION],
  [admin, MANAGER_OPERATION],
  [PATROL, SUPER_OPERATION],
  [PATROL, AUDIT_OPERATION],
]
const nicknames = ['', '凑人头', '（只玩狼人）', '']

/** What managers find to do, and what they have decided. */
export function management(community: Community): void {
  const { now, state } = community
  community.addPerson(PATROL, '官方巡查')
  const home = state.firstChannels[HOME]
  if (home) {
    // Takes the 45 people after the first 300 of the crowd. Operators repeat after five and
    // nicknames after four, so a pair comes back after twenty. Index 7 is banned by admin as
    // MANAGER_OPERATION, 24 + 49 = 73 hours ago; later entries are older.
    home.blacklist = crowd(state, MEMBERS + EXCLUDED)
      .slice(MEMBERS)
      .map((uid, index) => {
        const [by, source] = operators[index % operators.length] ?? [lin, FRONT_OPERATION]
        const nickname = nicknames[index % nicknames.length] ?? ''
        return { uid, nickname, by, source, time: now - DAY - index * 7 * HOUR }
      })
  }
  const walks = state.firstChannels[WALKS]
  if (walks) walks.nicknameRule = '城市-称呼-器材'

  const radio = Object.values(state.firstChannels).find(({ name }) => name === RADIO)
  if (!radio) throw new Error(`No ${RADIO}`)
  community.join(radio.id, admin)
  // Each fan joins the channel before getting a badge. Levels go round in threes and diamonds in
  // fours, so the diamonds at 0, 4 and 8 have the levels 5, 20 and 50, one of each.
  radio.fanBadges = Object.fromEntries(
    crowd(state, FANS).map((uid, index) => {
      community.join(radio.id, uid)
      return [uid, { level: levels[index % levels.length] ?? 0, isDiamond: index % 4 === 0 }]
    }),
  )
  groupsOf(state, radio.id)
    .find(({ type }) => type === RoleGroupType.GROUP_TYPE_ADMIN)
    ?.memberUids.push(admin)
}
