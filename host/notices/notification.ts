import { Notification } from 'electron'
import type { NoticeOptions } from '#common/ipc/general'
import { deferred } from '../deferred'
import { getIcon } from './notice-icon'
import { textEllipsis } from './text-ellipsis'

type Outcome = 'click' | 'dismiss'

const SHOW_DELAY = 300
const LONGEST_TITLE = 16
const LONGEST_BODY = 35

/** Takes the latest notice away, or keeps it from being shown. */
let closePrevNotify = () => {}

/**
 * Shows one notice at a time, without a sound. A newer one takes the place of the last at once, so
 * that a picture which takes its time can't bring an older text back.
 */
export async function notification(
  { title = '新消息', body = '', icon, group }: Partial<NoticeOptions>,
  onClick: () => void,
): Promise<Outcome | false> {
  if (!group) return false
  closePrevNotify()
  const { promise, resolve } = deferred<Outcome>()
  let isReplaced = false
  closePrevNotify = () => {
    isReplaced = true
    resolve('dismiss')
  }

  const notice = new Notification({
    title: textEllipsis(title, LONGEST_TITLE),
    body: textEllipsis(body, LONGEST_BODY),
    icon: await getIcon(icon),
    silent: true,
  })
  if (isReplaced) return promise
  notice.on('click', () => {
    resolve('click')
    onClick()
  })
  // Systems close a notice that was clicked, and some tell of that first.
  notice.on('close', () => setImmediate(resolve, 'dismiss'))
  const timer = setTimeout(() => notice.show(), SHOW_DELAY)
  closePrevNotify = () => {
    clearTimeout(timer)
    notice.close()
    resolve('dismiss')
  }
  return promise
}
