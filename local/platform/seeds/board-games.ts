import { ChannelType, SubChannelType } from '#common/channel-kinds'
import { RoleGroupType } from '#common/identity-groups'
import { setRight } from '../channel-layout'
import { addGroup, groupsOf } from '../identity-groups'
import { type Community, DAY, MINUTE } from './community'
import { admin, lin, muted, phoneless, xia, ye } from './people'

const id = 6100001
const { voice } = SubChannelType

/** Where the demo account is at home, with somebody of every standing. */
export function boardGames(community: Community): void {
  const { now, state } = community
  const introduction = {
    message: '每周六晚上八点开局，新手有人带',
    tags: ['桌游', '新手友好'],
    categoryId: 101,
    audience: 0,
  }
  const channel = { id, name: '周末桌游小屋', type: ChannelType.game, ownerUid: lin, introduction }
  community.addChannel(channel, {
    新人必看: [{ id: 7100001, name: '公告栏' }],
    日常: [
      { id: 7100002, name: '闲聊大厅' },
      { id: 7100003, name: '约局', activities: ['instant_play', 'auction', 'gameExchange'] },
      { id: 7100006, name: '管理室' },
    ],
    语音房: [
      { id: 7100004, name: '一号桌', type: voice },
      { id: 7100005, name: '二号桌', type: voice },
    ],
  })
  community.join(id, xia, { nickname: '汽水（教新手）', joinedAt: now - 60 * DAY })
  community.join(id, ye, { joinedAt: now - 3 * DAY })
  for (const uid of [admin, muted, phoneless]) community.join(id, uid)

  for (const group of groupsOf(state, id)) {
    const { type, subChannelId } = group
    if (subChannelId === 7100003) group.memberUids.push(xia)
    if (type !== RoleGroupType.GROUP_TYPE_ADMIN) continue
    group.memberUids.push(admin)
    restrict(7100001, 'voiced', group.id)
    for (const right of ['viewed', 'voiced'] as const) restrict(7100006, right, group.id)
  }
  const look = { firstChannelId: id, type: RoleGroupType.GROUP_TYPE_DIY, showsTag: true }
  addGroup(state, { ...look, name: '带新人', color: '#d9674a', tagName: '师傅', memberUids: [xia] })
  addGroup(state, { ...look, name: '周六常客', color: '#9b6ad9', memberUids: [xia, ye] })

  community.talk(7100001, 2 * DAY, [
    [lin, '欢迎来到桌游小屋！第一次来的朋友先看看这里，有问题去闲聊大厅问就好。'],
    [lin, '本周六晚上八点照常开局，想来的在“约局”里报名。'],
  ])
  community.talk(7100002, 40 * MINUTE, [
    [ye, '大家好，刚加入，规则完全没看懂也能玩吗？'],
    [xia, '当然可以，第一局我带你，边玩边讲。'],
    [lin, '我们都是这么过来的，上周还有人把棋子摆反了。'],
    [xia, '说的就是你自己吧'],
    [ye, '哈哈哈放心了，周六见！'],
  ])
  community.talk(7100006, DAY, [
    [lin, '周六人多，到时候帮我看一下语音房？'],
    [admin, '没问题，八点前到。'],
  ])
  community.switchNoticesOn(lin, 7100002, 7100003)
  community.leaveUnread(lin, { 7100001: 0, 7100002: 2, 7100003: 1, 7100006: 0 })
  community.leaveUnread(xia, { 7100001: 1, 7100002: 1, 7100003: 0 })
  community.leaveUnread(ye, { 7100002: 0 })

  function restrict(subChannelId: number, right: 'viewed' | 'voiced', groupId: number) {
    const subChannel = state.subChannels[subChannelId]
    if (subChannel) setRight(state, subChannel, right, [groupId])
  }
}
