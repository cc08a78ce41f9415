import { debounce, isEqual, sumBy } from 'es-toolkit'
import type { NotifyDot } from '#common/ipc/general'
import type { MyFirstChannelInfo } from '../channels/me/multi-user'
import { selectAllForMyFirstChannel, selectMyUserData } from '../channels/me/my-user-data'
import { defaultLogger, logToFile } from '../log/page-log'
import { startAppListening } from '../store/app-store'

const PAUSE = 2000

/** Mentions come before other messages, those that ask for notice before the rest. */
export function summarize(channels: readonly MyFirstChannelInfo[]): NotifyDot {
  const known = channels.filter(({ firstChannelID }) => firstChannelID)
  const mentioning = known.filter(({ hasAtMessage }) => hasAtMessage)
  if (mentioning.length > 0) {
    return { type: 3, count: sumBy(mentioning, ({ atMessageCount = 0 }) => atMessageCount) }
  }
  const asking = sumBy(known, ({ messageCount = 0 }) => messageCount)
  if (asking > 0) return { type: 2, count: asking }
  const unread = sumBy(known, ({ realUnreadMessage = 0 }) => realUnreadMessage)
  return unread > 0 ? { type: 1, count: unread } : { type: 0, count: 0 }
}

/** Shows on the application's icon what waits in the user's channels. */
export function followUnread(): void {
  let told: NotifyDot = { type: 0, count: 0 }
  const push = debounce((dot: NotifyDot) => {
    defaultLogger.info('同步未读数给PC', dot)
    api.setNotifyDot(dot).catch((error) => defaultLogger.warn('The badge is not set', error))
  }, PAUSE)
  startAppListening({
    // Most actions leave this record alone, and a walk through all channels costs time.
    predicate: (_action, now, before) =>
      selectMyUserData(now)?.userFirstChannels !== selectMyUserData(before)?.userFirstChannels,
    effect(_action, { getState }) {
      const dot = summarize(selectAllForMyFirstChannel(getState()))
      if (isEqual(dot, told)) return
      told = dot
      logToFile('info', '推送给PC客户端红点消息', { dotParams: dot })
      push(dot)
    },
  })
}
