import { ChannelType, SubChannelType } from '#common/channel-kinds'
import { type Community, DAY } from './community'
import { lin, xia } from './people'

const id = 6100002

export function cityWalks(community: Community): void {
  const introduction = {
    message: '走到哪儿，拍到哪儿',
    tags: ['摄影', '散步'],
    categoryId: 201,
    audience: 0,
  }
  const channel = {
    id,
    name: '城市散步与摄影',
    type: ChannelType.hobby,
    ownerUid: xia,
    introduction,
  }
  community.addChannel(channel, {
    交流: [
      { id: 7200001, name: '随手拍' },
      { id: 7200002, name: '路线推荐', slowSpeedMode: 15 },
    ],
    语音房: [{ id: 7200003, name: '边走边聊', type: SubChannelType.voice }],
  })
  community.join(id, lin, { nickname: '小鹿', joinedAt: community.now - 12 * DAY })
  community.talk(7200001, DAY, [
    [xia, '昨天傍晚的云特别好看，有人拍到了吗？'],
    [lin, '拍了几张，回家整理一下发上来。'],
  ])
  community.switchNoticesOn(lin, 7200001)
  community.leaveUnread(lin, { 7200001: 0 })
  community.leaveUnread(xia, { 7200001: 1 })
}
