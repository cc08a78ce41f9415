import type { FirstChannelConfig, SecondChannelConfig } from '../channels/notify/channel-config'
import type { TrayMessageSummary } from './tray-text'

/** Whether the user wants to be told of a message there. */
export function shouldAlert(
  summary: TrayMessageSummary | undefined,
  channel: FirstChannelConfig = {},
  { lockStatus, notifyStatus }: SecondChannelConfig = {},
): boolean {
  if (lockStatus === 1) return false
  if (notifyStatus === 1) return true
  if (notifyStatus !== 0) return false
  return summary?.type === 1 || (summary?.type === 3 && channel.identityNotifyStatus === 1)
}
