import { SubChannelBizType, SubChannelType } from '#common/channel-kinds'
import { RoleGroupType, SUB_CHANNEL_RIGHT } from '#common/identity-groups'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { isRoomPassword } from './room-settings'

export type Tab = 'chat' | 'voice' | 'live'

/** What was typed and chosen, on whichever tab. */
export interface NewRoom {
  name: string
  intro: string
  groupId: number
  password: string
  slowSpeedMode: number | string
  maxPeopleNum: number
  /** Of identity groups; none where everybody may. */
  viewers: IdentityGroupItem[]
  speakers: IdentityGroupItem[]
  writers: IdentityGroupItem[]
  isNotified: boolean
  hasSeveralLiveRooms: boolean
  typedLiveRoomId: string
  /** The live room that was looked up. */
  liveRoomId: number
  roomIds: string
  cate2Id: number
  c2name: string
  top: number
  topExpireTime: string
}

export const untouched: Omit<NewRoom, 'groupId'> = {
  name: '',
  intro: '',
  password: '',
  slowSpeedMode: 0,
  maxPeopleNum: 10,
  viewers: [],
  speakers: [],
  writers: [],
  isNotified: false,
  hasSeveralLiveRooms: false,
  typedLiveRoomId: '',
  liveRoomId: 0,
  roomIds: '',
  cate2Id: 0,
  c2name: '',
  top: 0,
  topExpireTime: '',
}

/** Why such a room can't be created. */
export function refusalOf(tab: Tab, room: NewRoom): string | undefined {
  if (tab === 'live' && !room.hasSeveralLiveRooms && !room.liveRoomId) return '请确定直播间号'
  if (tab === 'live' && room.hasSeveralLiveRooms && Boolean(room.roomIds) === room.cate2Id > 0) {
    return '直播间设置只能二选一'
  }
  if (!room.name.trim()) return '请输入子频道名称'
  if (tab !== 'live' && !isRoomPassword(room.password)) return '口令仅支持6位以内纯数字'
  return undefined
}

function kindOf(tab: Tab, { hasSeveralLiveRooms, liveRoomId, cate2Id, roomIds }: NewRoom) {
  if (tab !== 'live') return { type: SubChannelType[tab] }
  const bizType = SubChannelBizType.subLive
  if (!hasSeveralLiveRooms) return { type: SubChannelType.subLive, bizType, relateId: liveRoomId }
  if (cate2Id > 0) return { type: SubChannelType.listCate, bizType, cate2Id }
  return { type: SubChannelType.listLive, bizType, roomIds }
}

/** The entry of all rooms' administrators has no id: those of this room don't exist yet. */
const idsOf = (groups: IdentityGroupItem[]) =>
  groups
    .filter(({ type }) => type !== RoleGroupType.GROUP_TYPE_SUB_ADMIN)
    .map((group) => group.identityGroupId ?? '')

/** What is sent: of all that was chosen, only what its tab offers. */
export function toNewSubChannel(tab: Tab, room: NewRoom) {
  const { VIEW, SPEAK } = SUB_CHANNEL_RIGHT
  const { name, intro, groupId, password, slowSpeedMode, maxPeopleNum, top, topExpireTime } = room
  const speaking = tab === 'chat' ? room.speakers : room.writers
  const common = { name: name.trim(), intro, groupId, extra: kindOf(tab, room) }
  if (tab === 'live') {
    const hasTop = top > 0 && !(room.hasSeveralLiveRooms && room.cate2Id > 0)
    return {
      ...common,
      password: '',
      slowSpeedMode: 0,
      permissionList: [{ type: VIEW, identityGroupList: [] }],
      ...(hasTop && { top, topExpireTime }),
    }
  }
  return {
    ...common,
    password,
    slowSpeedMode: Number(slowSpeedMode),
    ...(tab === 'voice' && { maxPeopleNum }),
    ...(tab === 'chat' && { notifyStatus: Number(room.isNotified) }),
    permissionList: [
      { type: VIEW, identityGroupList: idsOf(room.viewers) },
      { type: SPEAK, identityGroupList: idsOf(speaking) },
    ],
  }
}
