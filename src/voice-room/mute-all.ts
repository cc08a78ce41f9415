import { change } from '../channels/channel-api'
import { ask } from '../components/ConfirmDialog/modal-confirm'

/** By the room's state: open to all, or muted. `action` ends the request's path. */
export const meuteAllTypes = {
  1: { title: '全员闭麦', confirmTxt: '确定开启', action: 'mute' },
  2: { title: '全员开麦', confirmTxt: '确定解除', action: 'unmute' },
} as const

interface MuteAll {
  meuteType: keyof typeof meuteAllTypes
  firstChannelId: number
  secondChannelId: number
}

let isAsking = false

/** Asks, once at a time, and mutes everybody in the room or lifts that. Notices tell who was reached. */
export async function menuItemMuteAll({ meuteType, ...room }: MuteAll): Promise<void> {
  if (isAsking) return
  isAsking = true
  const { title, confirmTxt, action } = meuteAllTypes[meuteType]
  const answer = await ask({ title, content: `${confirmTxt}全员闭麦？`, okText: '确定' })
  isAsking = false
  if (answer !== 'ok') return
  await change(`second/member/audio/${action}`, { type: 2, ...room }, { failure: '操作失败' })
}
