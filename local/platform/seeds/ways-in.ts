import type { FirstChannel } from '../state'
import { type Community, DAY } from './community'
import { lin, xia } from './people'

const doors: Record<string, Pick<FirstChannel, 'access' | 'fans'>> = {
  推理剧本社: { access: { type: 2 } },
  编程互助: { access: { type: 3, question: '贴报错还是贴截图？', answer: '贴报错' } },
  星河电台: { fans: { refusal: 20033, uids: [xia] } },
  猫猫观察站: { fans: { refusal: 20030, uids: [] } },
  王国守卫战: { fans: { refusal: 20021, uids: [] } },
}

/** One channel or room for each way in, and for each way to be kept out. */
export function waysIn({ now, state, addSubChannels, addLinkedRoom }: Community): void {
  for (const channel of Object.values(state.firstChannels)) {
    Object.assign(channel, doors[channel.name])
    if (channel.fans) {
      const streamer = state.accounts[channel.ownerUid]?.nickname ?? ''
      const id = 880_000 + (channel.id % 1000)
      channel.liveRoom = { id, name: `${channel.name}直播间`, streamer, isLive: true }
    }
    if (channel.name === '晨跑打卡') {
      channel.blacklist = [
        { uid: lin, nickname: '', by: channel.ownerUid, source: 0, time: now - 9 * DAY },
      ]
    }
  }
  addSubChannels(6100001, '日常', [
    { id: 7100007, name: '暗号桌', password: '2468' },
    { id: 7100008, name: '临时桌' },
  ])
  addSubChannels(6100002, '交流', [{ id: 7200004, name: '暗房', isForMembers: true }])
  addLinkedRoom(6100001, '日常', 7200004)
  addLinkedRoom(6100003, '语音房', 7200003)
}
