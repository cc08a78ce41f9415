import { isEqual, uniq } from 'es-toolkit'
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { isPostType, isVoiceType, SubChannelBizType, SubChannelType } from '#common/channel-kinds'
import { RoleGroupType, SUB_CHANNEL_RIGHT } from '#common/identity-groups'
import {
  groupNumber,
  groupsIn,
  groupsWithRight,
  moveSubChannel,
  type Right,
  setRight,
  ungroupedIn,
} from './channel-layout'
import { BAD_REQUEST, Refusal } from './envelope'
import { mustBePublishable } from './features/text-screening'
import { Id, listOf, Switch } from './field-types'
import { groupsOf, highestFirst } from './identity-groups'
import { listedIn, liveCategories } from './listed-live-rooms'
import { findFirstChannel } from './rights'
import type { Group, IdentityGroup, State, SubChannel } from './state'

const LONGEST_NAME = 24
const LONGEST_INTRO = 64
const MOST_LIVE_ROOMS = 1000
const MOST_PEOPLE = 99
const DAY = 24 * 60 * 60 * 1000
const LONGEST_TOP = 30 * DAY

const { GROUP_TYPE_OWNER, GROUP_TYPE_ADMIN, GROUP_TYPE_SUB_ADMIN, GROUP_TYPE_ROBOT } = RoleGroupType
const FIXED: number[] = [GROUP_TYPE_OWNER, GROUP_TYPE_ADMIN, GROUP_TYPE_SUB_ADMIN, GROUP_TYPE_ROBOT]
const { GROUP_TYPE_NORMAL, GROUP_TYPE_BLACK } = RoleGroupType

const rights: [type: number, right: Right][] = [
  [SUB_CHANNEL_RIGHT.VIEW, 'viewed'],
  [SUB_CHANNEL_RIGHT.SPEAK, 'voiced'],
]

const Ids = v.array(v.pipe(v.union([v.string(), v.number()]), v.transform(Number)))
const Numbers = v.pipe(
  v.string(),
  v.transform((text) => text.split(',').flatMap((id) => (id.trim() ? [Number(id)] : []))),
  v.array(v.pipe(v.number(), v.integer())),
  v.maxLength(MOST_LIVE_ROOMS),
)

/** What managers send of a sub-channel. What its kind doesn't have is left alone. */
export const SettingsFields = v.object({
  name: v.optional(v.pipe(v.string(), v.trim(), v.nonEmpty())),
  intro: v.optional(v.string()),
  password: v.optional(v.pipe(v.string(), v.regex(/^\d{0,6}$/))),
  slowSpeedMode: v.optional(Id),
  maxPeopleNum: v.optional(Id),
  notifyStatus: v.optional(Switch),
  groupId: v.optional(Id),
  permissionList: v.optional(listOf(v.object({ type: v.number(), identityGroupList: Ids }))),
  roomIds: v.optional(Numbers),
  cate2Id: v.optional(Id),
  top: v.optional(Switch),
  topExpireTime: v.optional(v.string()),
  displayType: v.optional(Switch),
  matchTopicIds: v.optional(v.pipe(v.string(), v.parseJson(), Ids)),
  matchPublisherIds: v.optional(v.pipe(v.string(), v.parseJson(), Ids)),
})

type Sent = v.InferOutput<typeof SettingsFields>

/** The identity groups that each right is limited to, none where everybody has it. */
export const rightLists = (state: State, subChannel: SubChannel) =>
  rights.map(([type, right]) => ({
    type,
    identityGroupList: groupsWithRight(state, subChannel, right).map(({ id }) => String(id)),
  }))

/** Those who manage the sub-channel, and its robots, keep every right in it. */
const isFixed = ({ type }: IdentityGroup) => FIXED.includes(type)

/** A right with all groups that it can be limited to. */
export function describeRight(state: State, subChannel: SubChannel, right: Right) {
  const withRight = groupsWithRight(state, subChannel, right)
  const groups = highestFirst(groupsOf(state, subChannel.firstChannelId))
    .filter(({ subChannelId }) => !subChannelId || subChannelId === subChannel.id)
    .filter(({ type }) => type !== GROUP_TYPE_NORMAL)
    .filter(({ type }) => right === 'viewed' || type !== GROUP_TYPE_BLACK)
  return {
    allOpenSwitch: Number(withRight.length === 0),
    all: groups.map((group) => ({
      identityGroupId: String(group.id),
      identityGroupName: group.name,
      identityGroupType: group.type,
      noEdit: isFixed(group),
    })),
    selected: groups
      .filter((group) => isFixed(group) || withRight.includes(group))
      .map(({ id }) => String(id)),
  }
}

export const bizTypeOf = ({ type, bizType }: SubChannel): number =>
  bizType ?? (isVoiceType(type) ? SubChannelBizType.audio : SubChannelBizType.normal)

/** How many people a voice room takes. */
export const peopleLimitOf = ({ type, maxPeopleNum = MOST_PEOPLE }: SubChannel): number =>
  isVoiceType(type) ? maxPeopleNum : 0

const toDate = (time: number) => new Date(time).toLocaleDateString('sv')

/** What its managers can change. */
export function settingsOf(state: State, subChannel: SubChannel) {
  const { listed, sources, topUntil = '' } = subChannel
  const categoryId = listed && 'categoryId' in listed ? listed.categoryId : 0
  const { topicIds = [], publisherUids = [] } = sources ?? {}
  const group = groupsIn(state, subChannel.firstChannelId).find(({ subChannelIds }) =>
    subChannelIds.includes(subChannel.id),
  )
  const isOnTop = topUntil >= toDate(Date.now())
  return {
    name: subChannel.name,
    intro: subChannel.intro ?? '',
    password: subChannel.password ?? '',
    slowSpeedMode: subChannel.slowSpeedMode ?? 0,
    maxPeopleNum: peopleLimitOf(subChannel),
    notifyStatus: Number(subChannel.notifiesAll ?? false),
    groupId: group ? groupNumber(group) : 0,
    permissionList: rightLists(state, subChannel),
    roomIds:
      subChannel.type === SubChannelType.listLive
        ? listedIn(state, subChannel)
            .map(({ id }) => id)
            .join(',')
        : '',
    cate2Id: categoryId,
    c2name: liveCategories(state).find(({ id }) => id === categoryId)?.name ?? '',
    top: Number(isOnTop),
    topExpireTime: isOnTop ? topUntil : '',
    displayType: Number(sources?.needsBoth ?? false),
    matchTopicList: topicIds.flatMap((id) => state.topics.find((topic) => topic.id === id) ?? []),
    matchPublisherList: publisherUids.map((uid) => ({
      uid,
      nickname: state.accounts[uid]?.nickname ?? '',
    })),
  }
}

type Settings = ReturnType<typeof settingsOf>

/** How members hear of a change; of most as of a new name. */
const notices: Partial<Record<keyof Settings, number>> = {
  password: EnumBizType.ChannelPasswordStatus,
  slowSpeedMode: EnumBizType.SubCNSendCD,
  notifyStatus: EnumBizType.NotifyStatusChange,
  groupId: EnumBizType.GroupRankChange,
  permissionList: EnumBizType.IdentityModified,
}

/** Refuses what can't be, before anything is changed. */
export function checkSettings(
  state: State,
  { type, firstChannelId, name: known }: Pick<SubChannel, 'type' | 'firstChannelId' | 'name'>,
  sent: Sent,
): void {
  const { name = known, intro = '' } = sent
  if (name !== known) mustBePublishable(name, '子频道名称', LONGEST_NAME)
  mustBePublishable(intro, '子频道简介', LONGEST_INTRO)
  if (sent.groupId !== undefined) findGroup(state, firstChannelId, sent.groupId)
  if (type === SubChannelType.listLive && sent.roomIds?.length === 0) {
    throw new Refusal(BAD_REQUEST, '请填写直播间号')
  }
  const isKnown = liveCategories(state).some(({ id }) => id === sent.cate2Id)
  if (type === SubChannelType.listCate && sent.cate2Id !== undefined && !isKnown) {
    throw new Refusal(BAD_REQUEST, '请选择二级分区')
  }
  const { top, topExpireTime = '' } = sent
  const [today, last] = [toDate(Date.now()), toDate(Date.now() + LONGEST_TOP)]
  if (top && !(topExpireTime >= today && topExpireTime <= last)) {
    throw new Refusal(BAD_REQUEST, '顶部展示生效期不正确')
  }
}

export function findGroup(state: State, firstChannelId: number, number: number): Group {
  const group = groupsIn(state, firstChannelId).find((each) => groupNumber(each) === number)
  if (group) return group
  if (number === 0) return ungroupedIn(state, findFirstChannel(state, firstChannelId))
  throw new Refusal(BAD_REQUEST, '分组不存在')
}

/** Changes what was checked. Answers the business types of the notices that tell of it. */
export function changeSettings(state: State, subChannel: SubChannel, sent: Sent): number[] {
  const { type, firstChannelId } = subChannel
  const before = settingsOf(state, subChannel)
  if (sent.groupId !== undefined && sent.groupId !== before.groupId) {
    moveSubChannel(state, subChannel, findGroup(state, firstChannelId, sent.groupId))
  }
  for (const { type: rightType, identityGroupList } of sent.permissionList ?? []) {
    const right = rights.find(([each]) => each === rightType)?.[1]
    if (right) setRight(state, subChannel, right, identityGroupList)
  }
  const { name, intro, password, slowSpeedMode, maxPeopleNum, notifyStatus } = sent
  const { roomIds, cate2Id, top, topExpireTime } = sent
  const changes: Partial<SubChannel> = {
    ...(name && { name }),
    ...(intro !== undefined && { intro }),
    ...(password !== undefined && { password }),
    ...(slowSpeedMode !== undefined && { slowSpeedMode }),
    ...(notifyStatus !== undefined && { notifiesAll: notifyStatus }),
    ...(isVoiceType(type) && maxPeopleNum && { maxPeopleNum }),
    ...(type === SubChannelType.listLive && roomIds && { listed: { liveRoomIds: roomIds } }),
    ...(type === SubChannelType.listCate && cate2Id && { listed: { categoryId: cate2Id } }),
    ...(top !== undefined && { topUntil: (top && topExpireTime) || '' }),
    ...(isPostType(type) && {
      sources: {
        topicIds: sent.matchTopicIds ?? subChannel.sources?.topicIds ?? [],
        publisherUids: sent.matchPublisherIds ?? subChannel.sources?.publisherUids ?? [],
        needsBoth: sent.displayType ?? subChannel.sources?.needsBoth ?? false,
      },
    }),
  }
  Object.assign(subChannel, changes)

  const after = settingsOf(state, subChannel)
  const names = Object.keys(after) as (keyof Settings)[]
  return uniq(
    names
      .filter((each) => !isEqual(before[each], after[each]))
      .map((each) => notices[each] ?? EnumBizType.SubCNChangeName),
  )
}
