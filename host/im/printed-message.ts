import type { NativeIMMessage } from '#common/engines/im-records'
import { formatTime } from '../logs/line'
import { toPlainData } from '../logs/plain-data'
import { isSecretName } from '../logs/secrets'

/** A message as the log shows it. */
export function getPrintedMsg(message: NativeIMMessage, indent = 4): string {
  const { msgID, timestamp, nickName, elemList } = message
  const content = JSON.stringify(toPlainData(elemList ?? message, isSecretName), null, indent)
  return `[${msgID}][${formatTime(new Date(Number(timestamp)))}][${nickName}]: ${content}`
}
