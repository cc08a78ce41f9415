import type { SendDelay } from '#common/ipc/voice'
import { ZV_RTC_SDK_SENDER_DELAY_STATUS } from '#common/voice/errors'

/** How good a connection is, as it is shown; the delay in milliseconds. */
export const CONNECT_STATUS = {
  high: { delay: 0, describe: '语音已连接', type: 'high' },
  medium: { delay: 0, describe: '语音已连接', type: 'medium' },
  low: { delay: 0, describe: '连接信号弱', type: 'low' },
  unsupported: { delay: -1, describe: '已连接', type: 'unsupported' },
  default: { delay: -1, describe: '尝试连接中', type: 'default' },
} as const

const { CAN_NOT_GET_DELAY, NORMAL_DELAY } = ZV_RTC_SDK_SENDER_DELAY_STATUS

export function gradeConnection({ status, send_rtt: delay = -1 }: Partial<SendDelay>) {
  if (status === CAN_NOT_GET_DELAY) return CONNECT_STATUS.unsupported
  if (status !== NORMAL_DELAY) return CONNECT_STATUS.default
  if (delay < 0) return CONNECT_STATUS.unsupported
  const grade = delay <= 100 ? 'high' : delay < 200 ? 'medium' : 'low'
  return { ...CONNECT_STATUS[grade], delay }
}
