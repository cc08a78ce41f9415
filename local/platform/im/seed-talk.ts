import { ZVIMElemType } from '#common/engines/im-records'
import { lin, xia, ye } from '../seed'
import type { ChatEntry } from './chat'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

/** What the members of the seed's channels have written lately. */
export function seedTalk(now = Date.now()): ChatEntry[] {
  return [
    talk(6100001, 7100001, now - 2 * DAY, [
      [lin, '欢迎来到桌游小屋！第一次来的朋友先看看这里，有问题去闲聊大厅问就好。'],
      [lin, '本周六晚上八点照常开局，想来的在“约局”里报名。'],
    ]),
    talk(6100002, 7200001, now - DAY, [
      [xia, '昨天傍晚的云特别好看，有人拍到了吗？'],
      [lin, '拍了几张，回家整理一下发上来。'],
    ]),
    talk(6100001, 7100003, now - 5 * 60 * MINUTE, [
      [lin, '周六八点，四人局，还差一位。'],
      [xia, '算我一个，我可能晚到十分钟。'],
    ]),
    talk(6100001, 7100002, now - 40 * MINUTE, [
      [ye, '大家好，刚加入，规则完全没看懂也能玩吗？'],
      [xia, '当然可以，第一局我带你，边玩边讲。'],
      [lin, '我们都是这么过来的，上周还有人把棋子摆反了。'],
      [xia, '说的就是你自己吧'],
      [ye, '哈哈哈放心了，周六见！'],
    ]),
  ].flat()
}

/** Text messages a minute apart. */
function talk(
  firstChannelId: number,
  subChannelId: number,
  start: number,
  lines: [uid: number, text: string][],
): ChatEntry[] {
  return lines.map(([uid, text], index) => {
    const time = start + index * MINUTE
    const message = {
      subChannelId,
      sequence: index + 1,
      uid,
      time,
      clientTime: time,
      random: index + 1,
      priority: 0,
      atUserList: [],
      cloudCustomData: '',
      elements: [{ elemType: ZVIMElemType.ZVIM_ELEM_TYPE_TEXT, text }],
    }
    return { time, to: { firstChannelId }, causedBy: uid, message }
  })
}
