import { newAccount } from './new-account'
import type { State } from './state'

const FIRST_UID = 31_000_001
const DAY = 24 * 60 * 60 * 1000

const HOW = '早起的 怕冷的 爱笑的 慢吞吞的 不吃辣的 淋过雨的 迷路的 攒钱的 写信的 听风的'.split(' ')
const WHO =
  '橘猫 松鼠 邮差 面包师 灯塔 风筝 旅人 刺猬 水獭 船长 石榴 云朵 木匠 海鸥 胡萝卜 画家 萤火虫'.split(
    ' ',
  )

/** The two lists have no common factor: all pairs come before the first returns. */
const nicknameOf = (index: number) => {
  const name = `${HOW[index % HOW.length]}${WHO[index % WHO.length]}`
  const round = Math.floor(index / (HOW.length * WHO.length))
  return round > 0 ? `${name}${round + 1}` : name
}

/** The first so many people of the crowd, made where they are missing. */
export function crowd(state: State, count: number): number[] {
  return Array.from({ length: count }, (_, index) => {
    const uid = FIRST_UID + index
    state.accounts[uid] ??= newAccount(uid, nicknameOf(index))
    return uid
  })
}

/** Lets people of the crowd join until the channel has so many members. */
export function fillChannel(state: State, firstChannelId: number, count: number): void {
  const members = state.members[firstChannelId] ?? {}
  const excluded = state.firstChannels[firstChannelId]?.blacklist?.map(({ uid }) => uid) ?? []
  const missing = count - Object.keys(members).length
  const joining = crowd(state, count + excluded.length)
    .filter((uid) => !members[uid] && !excluded.includes(uid))
    .slice(0, Math.max(0, missing))
  joining.forEach((uid, index) => {
    members[uid] = { uid, nickname: '', joinedAt: Date.now() - (1 + (index % 60)) * DAY }
  })
}
