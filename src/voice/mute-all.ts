/**
 * How a voice room asks before it mutes everybody, or lifts that, by the room's ban status. `action`
 * ends the request's path.
 * @planned
 */
export const meuteAllTypes = {
  1: { title: '全员闭麦', confirmTxt: '确定开启', action: 'mute' },
  2: { title: '全员开麦', confirmTxt: '确定解除', action: 'unmute' },
} as const
