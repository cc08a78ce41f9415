import dayjs from 'dayjs'
import { differenceBy, isEqual, mapValues, omitBy, pick, unionBy } from 'es-toolkit'
import {
  isChatType,
  isLiveType,
  isPostType,
  isVoiceType,
  SubChannelBizType,
  SubChannelType,
} from '#common/channel-kinds'
import { SUB_CHANNEL_RIGHT } from '#common/identity-groups'
import { CommonServices } from '../../channels/common-services'
import { getSingleInstance } from '../../services/service-look-up'

export interface GroupWithRight {
  identityGroupId: string
  identityGroupName: string
  /** See `RoleGroupType`. */
  identityGroupType: number
  /** It has the right in any case. */
  noEdit?: boolean
}

/** Who has a right in a room. */
export interface Access {
  /** 1 where everybody has. */
  allOpenSwitch: number
  all: GroupWithRight[]
  selected: string[]
}

export interface SubChannelSettingData {
  secondChannelName: string
  secondChannelIntro?: string
  secondChannelType: number
  secondChannelBizType: number
  groupId: number
  groupList: { groupId: number; groupName: string }[]
  slowSpeedMode?: number | string
  displayType?: number
  maxPeopleNum?: number
  password?: string
  relateId?: number
  cate2Id?: number
  c2name?: string
  /** Numbers of live rooms, with commas between them. */
  roomIds?: string
  top?: number
  topExpireTime?: string
  matchTopicList?: { id: number; name: string }[]
  matchPublisherList?: { uid: number; nickname: string }[]
  viewIdentities?: Access
  speakIdentities?: Access
  publishIdentities?: Access
  onMicIdentities?: Access
}

/** What can be set follows from what a room is. */
export function kindOf({
  secondChannelType: type,
  secondChannelBizType: use,
}: SubChannelSettingData) {
  return {
    isChat: isChatType(type),
    isPost: isPostType(type),
    isVoice: isVoiceType(type),
    isLive: isLiveType(type),
    isRoomList: type === SubChannelType.listLive,
    isCategoryList: type === SubChannelType.listCate,
    isCustomPost: isPostType(type) && use === SubChannelBizType.diyPost,
    isAudio: use === SubChannelBizType.audio,
    isBlack: use === SubChannelBizType.black,
  }
}

/** Each right that the server tells of, by its type. */
export function accessesOf(data: SubChannelSettingData): [type: number, access: Access][] {
  const { VIEW, SPEAK, AUDIO } = SUB_CHANNEL_RIGHT
  const blocks: [number, Access | undefined][] = [
    [VIEW, data.viewIdentities],
    [SPEAK, data.speakIdentities ?? data.publishIdentities],
    [AUDIO, data.onMicIdentities],
  ]
  return blocks.filter((entry): entry is [number, Access] => entry[1] !== undefined)
}

/** The groups that a right is limited to; none where everybody has it. */
export const groupsOf = ({ allOpenSwitch, selected }: Access): string[] =>
  allOpenSwitch ? [] : selected

/** Limits a right to groups. Without those that have it in any case, it would be everybody's. */
export const withFixed = ({ all }: Access, groups: readonly string[]): string[] => {
  const fixed = all.filter(({ noEdit }) => noEdit).map(({ identityGroupId }) => identityGroupId)
  return [...new Set([...groups, ...fixed].map(String))]
}

/** Rooms outside of all groups may stay there; others only go to another group. */
export const groupsToChoose = ({ groupId, groupList }: SubChannelSettingData) =>
  groupList
    .filter((group) => groupId === 0 || group.groupId !== 0)
    .map((group) => ({ value: group.groupId, text: group.groupName || '无' }))

export const isRoomPassword = (text: string): boolean => /^\d{0,6}$/.test(text)

export interface Source {
  id: string | number
  name: string
}

/** "顶部展示" ends with its day for everybody, whatever the server still says. */
const hasEnded = (day = '') =>
  day !== '' && dayjs(getSingleInstance(CommonServices).serverNow()).isAfter(day, 'day')

/** What managers can change in a room, as a form holds it. */
const valuesOf = (data: SubChannelSettingData) => ({
  name: data.secondChannelName,
  intro: data.secondChannelIntro ?? '',
  groupId: data.groupId,
  password: data.password ?? '',
  maxPeopleNum: data.maxPeopleNum,
  slowSpeedMode: data.slowSpeedMode ?? 0,
  displayType: data.displayType ?? 0,
  roomIds: data.roomIds ?? '',
  cate2Id: data.cate2Id ?? 0,
  c2name: data.c2name ?? '',
  top: hasEnded(data.topExpireTime) ? 0 : (data.top ?? 0),
  topExpireTime: data.topExpireTime ?? '',
  topics: (data.matchTopicList ?? []).map(({ id, name }): Source => ({ id, name })),
  publishers: (data.matchPublisherList ?? []).map(
    ({ uid: id, nickname: name }): Source => ({ id, name }),
  ),
  /** By type, the groups that a right is limited to. */
  rights: Object.fromEntries(accessesOf(data).map(([type, access]) => [type, groupsOf(access)])),
})

type RoomValues = ReturnType<typeof valuesOf>

export interface RoomEdits extends Partial<RoomValues> {
  /** The user's own switch is shown; the room's, which newcomers begin with, is changed as well. */
  notifyStatus?: number | undefined
  /** Which slow mode was picked last. */
  slowModeIndex?: number
}

export const withEdits = (
  data: SubChannelSettingData,
  edits: RoomEdits,
): RoomValues & RoomEdits => {
  const saved = valuesOf(data)
  return { ...saved, ...edits, rights: { ...saved.rights, ...edits.rights } }
}

/** A list as it is by now, with what a manager has added to it and without what he has removed. */
const relisted = <Item>(
  chosen: Item[],
  before: Item[],
  now: Item[],
  idOf: (item: Item) => string,
) =>
  unionBy(
    differenceBy(now, differenceBy(before, chosen, idOf), idOf),
    differenceBy(chosen, before, idOf),
    idOf,
  )

/**
 * What a manager has changed in the settings, for the newest ones. Whoever takes a change back hasn't
 * made one, which would undo what another manager has changed.
 */
export function changedBy(
  edits: RoomEdits,
  data: SubChannelSettingData,
  newest: SubChannelSettingData,
): RoomEdits {
  const [saved, now] = [valuesOf(data), valuesOf(newest)]
  const rights = Object.entries(edits.rights ?? {})
    .filter(([type, groups]) => !isEqual(groups.toSorted(), saved.rights[type]?.toSorted()))
    .map(([type, groups]) => {
      const [before = [], current = []] = [saved.rights[type], now.rights[type]]
      // No groups stand for everybody.
      const isLimited = [groups, before, current].every(({ length }) => length > 0)
      return [type, isLimited ? relisted(groups, before, current, String) : groups]
    })
  const sources = mapValues(pick(edits, ['topics', 'publishers']), (chosen = [], field) =>
    relisted(chosen, saved[field], now[field], ({ id }) => String(id)),
  )
  const isAsSaved = (value: unknown, field: string) =>
    isEqual(value, saved[field as keyof RoomValues])
  return { ...omitBy(edits, isAsSaved), ...sources, rights: Object.fromEntries(rights) }
}

/** What is sent of it. */
export function toRecord(data: SubChannelSettingData, edits: RoomEdits) {
  const { isRoomList, isCategoryList, isCustomPost } = kindOf(data)
  const {
    roomIds,
    cate2Id,
    c2name: _,
    rights,
    topics,
    publishers,
    slowModeIndex: __,
    ...values
  } = withEdits(data, edits)
  const idsOf = (sources: Source[]) => JSON.stringify(sources.map(({ id }) => id))
  return {
    ...values,
    relateId: data.relateId,
    permissionArray: Object.entries(rights).map(([type, identityGroupList]) => ({
      type: Number(type),
      identityGroupList,
    })),
    ...(isCategoryList && { cate2Id }),
    ...(isRoomList && { roomIds }),
    ...(isCustomPost && {
      bizType: SubChannelBizType.diyPost,
      matchTopicIds: idsOf(topics),
      matchPublisherIds: idsOf(publishers),
    }),
  }
}
