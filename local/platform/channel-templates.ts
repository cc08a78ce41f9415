/*
 * Plain data for the rooms a new channel may start with: three templates, each sorting its rooms
 * by group name. Nothing here changes the state. Rooms have the form that `addSubChannel` takes,
 * so they can be handed to it once their group exists.
 */
import { SubChannelType } from '#common/channel-kinds'
import type { NewSubChannel } from './channel-layout'

export interface ChannelTemplate {
  id: number
  name: string
  description: string
  /** By group, whose name is empty for rooms outside of all groups. */
  rooms: Record<string, NewSubChannel[]>
}

/**
 * Only voice rooms name their type: `addSubChannel` makes a room without one a chat room.
 */
const { voice } = SubChannelType

/** What a new channel can begin with. */
export const channelTemplates: readonly ChannelTemplate[] = [
  {
    id: 1,
    name: '好友小窝',
    description: '和熟人聊天、连麦，想来就来',
    rooms: {
      '': [{ name: '客厅' }],
      一起聊: [{ name: '今天吃什么' }, { name: '晒照片' }],
      语音房: [
        { name: '沙发', type: voice },
        { name: '阳台', type: voice },
      ],
    },
  },
  {
    id: 2,
    name: '游戏开黑',
    description: '约时间、找队友，进房就能开局',
    rooms: {
      '': [{ name: '公告' }],
      组队: [{ name: '找队友' }, { name: '攻略分享' }],
      开黑房: [
        { name: '一队', type: voice },
        { name: '二队', type: voice },
        { name: '等位区', type: voice },
      ],
    },
  },
  {
    id: 3,
    name: '兴趣社团',
    description: '有共同爱好的人，慢慢聊出一个圈子',
    rooms: {
      '': [{ name: '新人报到' }],
      交流: [{ name: '自由讨论' }, { name: '作品展示' }, { name: '求助' }],
      活动: [{ name: '活动通知' }, { name: '线上聚会', type: voice }],
    },
  },
]
