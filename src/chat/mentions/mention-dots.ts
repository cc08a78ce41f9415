/*
 * Reports what is shown and picked in the mention lists. Rooms and members share one code and
 * differ by `_act_type`, while identity groups have an action code for each step and also carry
 * the user's role.
 */
import { dot } from '../../analytics/dots'
import { getStore } from '../../store/app-store'
import { CLICKED, reportInput, SHOWN, typeOfRoom } from '../input/input-dots'
import type { Room } from '../input/send-message'

const CODE = '11010220200D'
const ROOM = '1'
const MEMBER = '2'

/**
 * `ext` is spread last, so a key in it would replace the room's type.
 */
const report = (room: Room, event_id: number, ext: Record<string, string>) =>
  reportInput(room, CODE, { _channel_type: typeOfRoom(room), ...ext }, { event_id })

const OPENED = 2
/** In which list an identity group was found. */
type Source = 'groups' | 'members'

function reportGroups(room: Room, action_code: string, event_id: number, ext: object = {}) {
  // The role is read at each report, so a change of role shows in the next one.
  const { highestIdentityGroupType } = getStore().getState().permissionReducer
  const place = { _pinid: String(room.firstChannelId), _s_pinid: String(room.secondChannelId) }
  const _user_role = String(highestIdentityGroupType)
  dot.report(action_code, event_id, { ...place, _user_role, ...ext })
}

/** What people name in their texts. */
export const mentionDots = {
  roomsShown: (room: Room) => report(room, SHOWN, { _act_type: ROOM }),
  roomChosen: (room: Room) => report(room, CLICKED, { _act_type: ROOM }),
  membersShown: (room: Room) => report(room, SHOWN, { _act_type: MEMBER }),
  // Callers pass 0 for a person, which goes out as "0" and not as a missing field.
  memberChosen: (room: Room, robotId: number | string) =>
    report(room, CLICKED, { _act_type: MEMBER, _botappid: String(robotId) }),
  /** Among the members there is an entry that leads to the groups. */
  groupsOffered: (room: Room) => reportGroups(room, '200500J02003', SHOWN),
  groupsShown: (room: Room) => reportGroups(room, '200500J02004', OPENED),
  // `source` separates a pick in the side list from one among the members.
  groupChosen: (room: Room, _id_gid: string, source: Source) =>
    reportGroups(room, '200500J02005', CLICKED, {
      _id_gid,
      _source: source === 'groups' ? '1' : '2',
    }),
}
