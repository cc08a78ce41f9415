import { RoleGroupType } from '#common/identity-groups'
import { addGroup } from '../identity-groups'
import type { Community } from './community'

const HOME = 6100001
const QUESTIONS = 7100012

const help = { id: 1, key: 'help', name: '帮助', description: '看看我会做什么' }

const robotsOfHome = [
  {
    uid: 39000001,
    nickname: '骰子女巫',
    id: 501,
    description: '替你掷骰子，从不偏心',
    commands: [{ id: 2, key: 'roll', name: '掷骰', description: '掷一颗六面骰' }, help],
  },
  {
    uid: 39000002,
    nickname: '规则通',
    id: 502,
    description: '规则有疑问就来问我',
    commands: [
      help,
      {
        id: 3,
        key: 'rules',
        name: '查规则',
        description: '按游戏名查规则',
        page: { path: '/topic/h5/robot?for=robot#/rules' },
      },
      {
        id: 4,
        key: 'newcomers',
        name: '新人手册',
        description: '第一次来先看这个',
        page: { path: '/topic/newcomers', isInBrowser: true },
      },
      {
        id: 5,
        key: 'others',
        name: '外站规则',
        description: '别的网站怎么说',
        page: { path: '/topic/h5/robot', isOfStranger: true },
      },
    ],
  },
]

/** Two who know something, in the room for questions. */
export function robots(community: Community): void {
  const { state } = community
  for (const { uid, nickname, ...robot } of robotsOfHome) {
    community.addPerson(uid, nickname)
    community.join(HOME, uid)
    state.robots[uid] = { ...robot, subChannelIds: [QUESTIONS] }
  }
  addGroup(state, {
    firstChannelId: HOME,
    type: RoleGroupType.GROUP_TYPE_ROBOT,
    name: '机器人',
    color: '#3aa6a0',
    memberUids: robotsOfHome.map(({ uid }) => uid),
  })
}
