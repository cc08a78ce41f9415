import { ChannelType } from '#common/channel-kinds'
import { type Community, HOUR } from './community'
import { lin, xia } from './people'

const id = 6100003

/** The one channel whose chat is served to pages. */
export function bookNight(community: Community): void {
  community.addChannel(
    {
      id,
      name: '周三读书夜',
      type: ChannelType.hobby,
      imPath: 'web',
      ownerUid: xia,
      introduction: {
        message: '一周一章，读不完也欢迎来听',
        tags: ['阅读', '夜聊'],
        categoryId: 201,
        audience: 0,
      },
    },
    {
      在读: [
        { id: 7300001, name: '这周读什么' },
        { id: 7300002, name: '摘抄本' },
      ],
    },
  )
  community.join(id, lin)
  community.talk(7300001, 3 * HOUR, [
    [xia, '这周从第三章开始，周三九点见。'],
    [lin, '我先读到一半，不剧透。'],
    [xia, '好，读完的人先忍住。'],
  ])
  community.leaveUnread(lin, { 7300001: 1 })
  community.leaveUnread(xia, { 7300001: 1 })
}
