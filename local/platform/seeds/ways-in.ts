import type { Access } from '../state'
import type { Community } from './community'
import { lin, xia } from './people'

const access: Record<string, Access> = {
  推理剧本社: { type: 2 },
  编程互助: { type: 3, question: '贴报错还是贴截图？', answer: '贴报错' },
  星河电台: { type: 1, refusal: 20033, fans: [xia] },
  猫猫观察站: { type: 1, refusal: 20030, fans: [] },
  王国守卫战: { type: 1, refusal: 20021, fans: [] },
}

/** One channel or room for each way in, and for each way to be kept out. */
export function waysIn({ state, addSubChannels, addLinkedRoom }: Community): void {
  for (const channel of Object.values(state.firstChannels)) {
    const way = access[channel.name]
    if (way) channel.access = way
    if (way?.type === 1) {
      const streamer = state.accounts[channel.ownerUid]?.nickname ?? ''
      const id = 880_000 + (channel.id % 1000)
      channel.liveRoom = { id, name: `${channel.name}直播间`, streamer, isLive: true }
    }
    if (channel.name === '晨跑打卡') channel.blacklist = [lin]
  }
  addSubChannels(6100001, '日常', [
    { id: 7100007, name: '暗号桌', password: '2468' },
    { id: 7100008, name: '临时桌' },
  ])
  addSubChannels(6100002, '交流', [{ id: 7200004, name: '暗房', isForMembers: true }])
  addLinkedRoom(6100001, '日常', 7200004)
}
