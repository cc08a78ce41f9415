import { SubChannelBizType, SubChannelGroupType, SubChannelType } from '#common/channel-kinds'
import { MSG_AT_ALL, MSG_AT_IDENTITY_GROUP, ZVIMElemType } from '#common/engines/im-records'
import { RoleGroupType } from '#common/identity-groups'
import { addGroup } from '../identity-groups'
import type { Group } from '../state'
import { type Community, DAY, HOUR, MINUTE } from './community'
import { lin, xia, ye } from './people'

const HOME = 6100001
/** The topic 桌面晒一晒. */
const TABLE_PICTURES = 830
const { post, subLive, voice } = SubChannelType

const SHOTS = ['桥下的猫', '雨后的站台', '晾在窗口的灯', '收摊前的菜场', '路口那棵银杏', '末班车']

/** Every state that a channel and its rooms can show, with what waits there for the demo account. */
export function sideBar(community: Community): void {
  const { now, state } = community
  const { addSubChannels } = community
  addSubChannels(HOME, '', [
    {
      id: 7100010,
      name: '签到处',
      extras: { hasSignGift: 2, abKey: 'a' },
    },
    { id: 7100011, name: '新朋友第一次来先看这一篇' },
  ])
  addSubChannels(HOME, '攻略', [
    { id: 7100012, name: '规则答疑' },
    {
      id: 7100013,
      name: '战报',
      type: post,
      bizType: SubChannelBizType.diyPost,
      sources: { topicIds: [TABLE_PICTURES], publisherUids: [xia, ye], needsBoth: false },
    },
    { id: 7100014, name: 'SaturdayNightBoardGamers' },
    { id: 7100015, name: '抽奖角' },
  ])
  addSubChannels(HOME, '直播', [
    { id: 7100016, name: '星河晚播', type: subLive, liveRoomId: 880005, extras: { showStatus: 1 } },
    {
      id: 7100017,
      name: '猫猫慢直播',
      type: subLive,
      liveRoomId: 880007,
      extras: { showStatus: 2 },
    },
  ])
  addSubChannels(HOME, '语音房', [{ id: 7100018, name: '三号桌', type: voice }])
  addSubChannels(HOME, '筹备中', [])
  addSubChannels(HOME, '往期活动', [
    { id: 7100019, name: '去年的年会' },
    { id: 7100020, name: '夏季露营局' },
  ])

  const channel = state.firstChannels[HOME]
  if (!channel) throw new Error('The home channel comes first')
  const groups = channel.groupIds.flatMap((id) => state.groups[id] ?? [])
  const isOfNoGroup = ({ name }: Group) => name === ''
  channel.groupIds = [
    ...groups.filter(isOfNoGroup),
    ...groups.filter((each) => !isOfNoGroup(each)),
  ].map(({ id }) => id)
  for (const group of groups) {
    if (group.name === '往期活动') group.type = SubChannelGroupType.archive
  }
  const week = { group: '本周任务', days: 7 }
  const tasks = [
    { ...week, name: '20人在频道里发言', current: 20, total: 20, reward: 300 },
    { ...week, name: '开一场抽奖', current: 1, total: 1, reward: 180 },
    { ...week, name: '三个晚上有人开语音', current: 2, total: 3, reward: 500 },
    { group: '长期任务', days: 30, name: '频道满100人', current: 36, total: 100, reward: 1000 },
  ]
  channel.heat = { value: 3280, description: '本周热度', tasks }
  const players = Object.keys(state.members[HOME] ?? {}).map(Number)
  talkIn(7100004, [xia, ye])
  talkIn(7100005, players.slice(-9))

  const referees = addGroup(state, {
    firstChannelId: HOME,
    type: RoleGroupType.GROUP_TYPE_DIY,
    name: '裁判组',
    color: '#4a8fd9',
    memberUids: [lin, xia],
  })
  const { hashUid = '' } = state.accounts[lin] ?? {}
  mention(7100010, ye, '林间小鹿', hashUid, '我签到了，礼包在哪里领？')
  mention(7100011, xia, '所有人', MSG_AT_ALL, '新来的朋友先看这一篇')
  mention(7100012, ye, '裁判组', `${MSG_AT_IDENTITY_GROUP}${referees.id}`, '平局怎么算？')
  community.talk(7100014, 3 * HOUR, [
    [xia, 'Who brings the big table on Saturday?'],
    [ye, 'I can, it fits into the car.'],
  ])
  state.noticeSwitches[lin] = { 7100002: true, 7100003: true, 7200001: true }

  // Before the room's pictures, which so stay in sight of whoever opens it.
  const shots = Array.from({ length: 120 }, (_, index): [number, string] => [
    xia,
    `第${index + 1}张：${SHOTS[index % SHOTS.length]}`,
  ])
  community.talk(7200001, 3 * DAY, shots)
  community.leaveUnread(lin, { 7200001: shots.length })

  function talkIn(subChannelId: number, uids: number[]) {
    const room = state.subChannels[subChannelId]
    if (room) room.seatedUids = uids
  }
  function mention(subChannelId: number, uid: number, name: string, id: string, text: string) {
    community.write(subChannelId, {
      uid,
      time: now - 50 * MINUTE,
      elements: [{ elemType: ZVIMElemType.ZVIM_ELEM_TYPE_TEXT, text: `@${name} ${text}` }],
      cloudCustomData: JSON.stringify({ atUsers: { [name]: id } }),
      atUserList: [id],
    })
  }
}
