/*
 * Prepares channels with crowds to manage. The home channel gets a room for the banned and a list
 * of live rooms, the walks get 300 members, and the story club gets applications in different
 * states. The club is found by name and comes from discoverable.ts, so that seed must have run.
 * Most of the sample data is made by index, so it comes out the same each time.
 */
import { SubChannelBizType, SubChannelType } from '#common/channel-kinds'
import { RoleGroupType } from '#common/identity-groups'
import { setRight } from '../channel-layout'
import { crowd, fillChannel } from '../crowd'
import { groupsOf } from '../identity-groups'
import { apply } from '../join-applications'
import type { ListedLiveRoom } from '../state'
import { type Community, DAY, HOUR, MINUTE } from './community'
import { admin } from './people'

const HOME = 6100001
const BLACK_ROOM = 7100021
const LIVE_LIST = 7100022
const WALKS = 6100002
const STORY_CLUB = '推理剧本社'
const WAITING = 45

const REASONS = [
  '朋友推荐来的，想凑一桌',
  '玩过十几个本，喜欢还原',
  '新手，会认真听规则',
  '周末都有空，语音方便',
  '想找固定的队友',
]

/** Channels to look after: many members, some who want to join, and a room for those who are banned. */
export function members(community: Community): void {
  const { now, state } = community
  community.addSubChannels(HOME, '日常', [
    { id: BLACK_ROOM, name: '小黑屋', bizType: SubChannelBizType.black },
  ])
  const blackRoom = state.subChannels[BLACK_ROOM]
  const banned = groupsOf(state, HOME).find(({ type }) => type === RoleGroupType.GROUP_TYPE_BLACK)
  // The group's id is the only one set for either right. Without the room or the group both rights
  // stay as they were.
  if (blackRoom && banned) {
    for (const right of ['viewed', 'voiced'] as const) {
      setRight(state, blackRoom, right, [banned.id])
    }
  }
  // Stored first, since the room for the list below refers to the live rooms by id.
  state.listedLiveRooms = liveRooms()
  const liveRoomIds = state.listedLiveRooms.map(({ id }) => id)
  community.addSubChannels(HOME, '直播', [
    { id: LIVE_LIST, name: '正在直播', type: SubChannelType.listLive, listed: { liveRoomIds } },
  ])

  fillChannel(state, WALKS, 300)

  const club = Object.values(state.firstChannels).find(({ name }) => name === STORY_CLUB)
  if (!club) throw new Error(`No ${STORY_CLUB}`)
  club.access = { type: 2 }
  community.join(club.id, admin)
  const managers = groupsOf(state, club.id).find(
    ({ type }) => type === RoleGroupType.GROUP_TYPE_ADMIN,
  )
  managers?.memberUids.push(admin)
  // Three more than WAITING: the first has the oldest application, the second is accepted and the
  // third refused.
  const people = crowd(state, WAITING + 3)
  people.forEach((uid, index) => {
    // Runs from oldest to newest. The first is 40 days old, the second 47 * 9 hours and 7 minutes,
    // almost 18 days, and the last 9 hours and 7 minutes.
    const age = index === 0 ? 40 * DAY : (people.length - index) * 9 * HOUR + 7 * MINUTE
    const message = REASONS[index % REASONS.length] ?? ''
    const application = apply(club, { uid, message, createdAt: now - age })
    if (index !== 1 && index !== 2) return
    // Marking an application as passed makes nobody a member, so the accepted person is joined
    // separately.
    application.decision = { isPassed: index === 1, by: club.ownerUid }
    if (application.decision.isPassed) community.join(club.id, uid)
  })
}

const TITLES = [
  '今晚通宵桌游马拉松',
  '新手教学局',
  '观众点歌',
  '一起拼图到天亮',
  '<b>盲开盒子</b>第三弹',
]
const CATEGORIES = ['桌游', '聊天', '音乐', '手工']
const STREAMERS = ['小满', '阿拓', '落落', '三分糖', '北岸', '知更鸟']

/**
 * Makes 52 rooms with ids from 890001. Popularity falls with the index: 123450, 61725, 41150, then
 * 30862.5 rounded to 30863. Titles, categories and streamers repeat after five, four and six, and
 * of each three rooms the first has no certification.
 */
const liveRooms = (): ListedLiveRoom[] =>
  Array.from({ length: 52 }, (_, index) => ({
    id: 890_001 + index,
    title: TITLES[index % TITLES.length] ?? '',
    category: CATEGORIES[index % CATEGORIES.length] ?? '',
    streamer: `${STREAMERS[index % STREAMERS.length]}${index + 1}号桌`,
    popularity: Math.round(123_450 / (index + 1)),
    ...(index % 3 === 1 && { certification: { type: 2, text: '桌游工作室' } as const }),
    ...(index % 3 === 2 && { certification: { type: 1, text: '年度新人主播' } as const }),
  }))
