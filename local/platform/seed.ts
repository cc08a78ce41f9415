import { createHash } from 'node:crypto'
import { avatarOf, bannerOf } from './pictures'
import { discoverable, introductions, topics } from './seed-discovery'
import { seedIdentityGroups } from './seed-identity-groups'
import { ChannelType, GroupType, type Message, type State, SubChannelType } from './state'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

const lin = 30010001
const xia = 30010002
const ye = 30010003

export type SeedGroups = [name: string, subChannels: [id: number, name: string, type?: number][]][]

/** Where a new data folder begins: a small community that has been talking lately. */
export function seedState(now = Date.now()): State {
  const account = (uid: number, nickname: string) => ({
    uid,
    hashUid: createHash('md5').update(`user ${uid}`).digest('hex').slice(0, 16),
    nickname,
    avatar: avatarOf(uid),
  })
  const state: State = {
    accounts: {
      [lin]: account(lin, '林间小鹿'),
      [xia]: account(xia, '夏天的汽水'),
      [ye]: account(ye, '夜里写诗'),
    },
    sessions: {},
    shortTokens: {},
    firstChannels: {},
    groups: {},
    subChannels: {},
    identityGroups: {},
    introductions: { ...introductions },
    topics,
    members: {
      6100001: {
        [lin]: { uid: lin, nickname: '', joinedAt: now - 90 * DAY },
        [xia]: { uid: xia, nickname: '汽水（教新手）', joinedAt: now - 60 * DAY },
        [ye]: { uid: ye, nickname: '', joinedAt: now - 3 * DAY },
      },
      6100002: {
        [xia]: { uid: xia, nickname: '', joinedAt: now - 40 * DAY },
        [lin]: { uid: lin, nickname: '小鹿', joinedAt: now - 12 * DAY },
      },
    },
    messages: {
      7100001: talk(7100001, now - 2 * DAY, [
        [lin, '欢迎来到桌游小屋！第一次来的朋友先看看这里，有问题去闲聊大厅问就好。'],
        [lin, '本周六晚上八点照常开局，想来的在“约局”里报名。'],
      ]),
      7100002: talk(7100002, now - 40 * MINUTE, [
        [ye, '大家好，刚加入，规则完全没看懂也能玩吗？'],
        [xia, '当然可以，第一局我带你，边玩边讲。'],
        [lin, '我们都是这么过来的，上周还有人把棋子摆反了。'],
        [xia, '说的就是你自己吧'],
        [ye, '哈哈哈放心了，周六见！'],
      ]),
      7100003: talk(7100003, now - 5 * 60 * MINUTE, [
        [lin, '周六八点，四人局，还差一位。'],
        [xia, '算我一个，我可能晚到十分钟。'],
      ]),
      7200001: talk(7200001, now - DAY, [
        [xia, '昨天傍晚的云特别好看，有人拍到了吗？'],
        [lin, '拍了几张，回家整理一下发上来。'],
      ]),
    },
  }

  addChannel(6100001, '周末桌游小屋', ChannelType.game, lin, [
    ['新人必看', [[7100001, '公告栏']]],
    [
      '日常',
      [
        [7100002, '闲聊大厅'],
        [7100003, '约局'],
      ],
    ],
    [
      '语音房',
      [
        [7100004, '一号桌', SubChannelType.voice],
        [7100005, '二号桌', SubChannelType.voice],
      ],
    ],
  ])
  addChannel(6100002, '城市散步与摄影', ChannelType.hobby, xia, [
    [
      '交流',
      [
        [7200001, '随手拍'],
        [7200002, '路线推荐'],
      ],
    ],
    ['语音房', [[7200003, '边走边聊', SubChannelType.voice]]],
  ])
  for (const { id, name, type, owner, introduction, groups } of discoverable) {
    const member = { uid: owner.uid, nickname: '', joinedAt: now - 30 * DAY }
    state.accounts[owner.uid] = account(owner.uid, owner.nickname)
    state.members[id] = { [owner.uid]: member }
    state.members[6100001] = { ...state.members[6100001], [owner.uid]: member }
    state.introductions[id] = introduction
    addChannel(id, name, type, owner.uid, groups)
  }
  seedIdentityGroups(state)
  return state

  function addChannel(
    id: number,
    name: string,
    type: number,
    ownerUid: number,
    groups: SeedGroups,
  ) {
    const groupIds = groups.map(([groupName, subChannels]) => {
      const groupId = Object.keys(state.groups).length + 1
      const subChannelIds = subChannels.map(([subChannelId]) => subChannelId)
      state.groups[groupId] = {
        id: groupId,
        firstChannelId: id,
        name: groupName,
        type: GroupType.normal,
        subChannelIds,
      }
      for (const [subId, subName, subType = SubChannelType.chat] of subChannels) {
        state.subChannels[subId] = { id: subId, firstChannelId: id, name: subName, type: subType }
      }
      return groupId
    })
    state.firstChannels[id] = {
      id,
      name,
      type,
      ownerUid,
      avatar: avatarOf(id),
      banner: bannerOf(id),
      defaultSubChannelId: groups[0]?.[1][0]?.[0] ?? 0,
      groupIds,
    }
  }
}

/** Text messages a minute apart. */
function talk(
  subChannelId: number,
  start: number,
  lines: [uid: number, text: string][],
): Message[] {
  return lines.map(([uid, text], index) => ({
    id: `${subChannelId}-${index + 1}`,
    sequence: index + 1,
    uid,
    time: start + index * MINUTE,
    elements: [{ type: 'TIMTextElem', content: { text } }],
    cloudCustomData: '',
  }))
}
