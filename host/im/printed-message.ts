import type { NativeIMMessage } from '#common/engines/im-records'
import { formatTime } from '../logs/line'

/** Which message it is, from when and of what kinds. What people say to each other is in no log. */
export function getPrintedMsg(message: Partial<NativeIMMessage>): string {
  const { msgID, timestamp, sender, elemList = [] } = message
  const kinds = elemList.map(({ elemType }) => elemType)
  return `[${msgID}][${formatTime(new Date(Number(timestamp)))}][${sender}]: ${kinds}`
}
