import { ChannelType, SubChannelGroupType, SubChannelType } from '#common/channel-kinds'
import { newAccount } from './new-account'
import { avatarOf, bannerOf } from './pictures'
import { seedCredentials } from './seed-credentials'
import { discoverable, introductions, topics } from './seed-discovery'
import { seedIdentityGroups } from './seed-identity-groups'
import type { State } from './state'

const DAY = 24 * 60 * 60_000

export const lin = 30010001
export const xia = 30010002
export const ye = 30010003

export type SeedGroups = [name: string, subChannels: [id: number, name: string, type?: number][]][]

/** Where a new data folder begins: a small community that has been talking lately. */
export function seedState(demoPassword?: string): State {
  const now = Date.now()
  const state: State = {
    accounts: {
      [lin]: newAccount(lin, '林间小鹿'),
      [xia]: newAccount(xia, '夏天的汽水'),
      [ye]: newAccount(ye, '夜里写诗'),
    },
    credentials: {},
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
      6100003: {
        [xia]: { uid: xia, nickname: '', joinedAt: now - 20 * DAY },
        [lin]: { uid: lin, nickname: '', joinedAt: now - 18 * DAY },
      },
    },
    readMarks: {
      [lin]: { 7100001: 2, 7100002: 3, 7100003: 1, 7200001: 2 },
      [xia]: { 7100001: 1, 7100002: 4, 7100003: 2, 7200001: 1 },
      [ye]: { 7100002: 5 },
    },
    chatSignIns: { native: {}, web: {} },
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
  addChannel(6100003, '周三读书夜', ChannelType.hobby, xia, [
    [
      '在读',
      [
        [7300001, '这周读什么'],
        [7300002, '摘抄本'],
      ],
    ],
  ])
  const bookNight = state.firstChannels[6100003]
  if (bookNight) bookNight.imPath = 'web'
  for (const { id, name, type, owner, introduction, groups } of discoverable) {
    state.accounts[owner.uid] = newAccount(owner.uid, owner.nickname)
    for (const channelId of [id, 6100001]) {
      const member = { uid: owner.uid, nickname: '', joinedAt: now - 30 * DAY }
      state.members[channelId] = { ...state.members[channelId], [owner.uid]: member }
    }
    state.introductions[id] = introduction
    addChannel(id, name, type, owner.uid, groups)
  }
  seedIdentityGroups(state)
  seedCredentials(state, demoPassword)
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
        type: SubChannelGroupType.normal,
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
      imPath: 'native',
      ownerUid,
      avatar: avatarOf(id),
      banner: bannerOf(id),
      defaultSubChannelId: groups[0]?.[1][0]?.[0] ?? 0,
      groupIds,
    }
  }
}
