import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import type { TrayListEntry } from '#common/ipc/tray'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { getBridge } from '../../services/bridge'
import { useSubWindowState } from '../subWindowStore'
import { trayDots } from '../tray-dots'
import styles from './MessageBoxApp.module.css'
import { formatTotal, MessageItem } from './MessageItem'

const { Point_200500K01001_Click_Dot: clickDot, Point_200500K01001_Expose_Dot: exposeDot } =
  trayDots
const messageBox = getBridge('messageBox')
const { tray } = api

/** Windows rounds the corners of windows since version 11, which tells itself only at the end. */
const hasSquareCorners =
  /Windows NT (\d+\.\d+)/.test(navigator.userAgent) && !/os\/Windows 11/.test(navigator.userAgent)

/** The unread messages beside the tray icon. It stays while its window is hidden. */
export default function MessageBoxApp() {
  const list = useMessageList()
  const card = useRef<HTMLElement>(null)
  useLayoutEffect(() => fitWindow(card.current))
  const { isOpenedOrInFrontend: isShown } = useSubWindowState()
  useEffect(() => {
    // A page that was never shown takes itself for visible: only the host knows.
    if (isShown) void reportShowing()
  }, [isShown])

  const openSetting = () => {
    clickDot({ _com_type: '1' })
    tray.openSetting()
  }
  const ignoreAll = () => {
    clickDot({ _com_type: '2' })
    tray.clearAllMessage()
  }
  const total = list.reduce((sum, { unreadTotal }) => sum + (unreadTotal ?? 0), 0)
  return (
    <main ref={card} className={styles.card} data-square={hasSquareCorners}>
      <header className={styles.head}>
        <h1>新消息({formatTotal(total)})</h1>
        <IconButton label="设置" onClick={openSetting}>
          <Icon type="base-setting" size={16} />
        </IconButton>
      </header>
      <ul className={styles.list}>
        {list.map((entry) => (
          <MessageItem key={entry.fid} entry={entry} />
        ))}
      </ul>
      <footer className={styles.foot}>
        <button type="button" className={styles.ignore} onClick={ignoreAll}>
          忽略全部
        </button>
      </footer>
    </main>
  )
}

function useMessageList(): TrayListEntry[] {
  const [list, setList] = useState<TrayListEntry[]>([])
  useEffect(() => {
    let isNewer = false
    const { off } = messageBox.windowBroadcast.on('onMessageUpdate', ({ payload }) => {
      isNewer = true
      setList(payload)
    })
    tray.getMessageList().then((list) => isNewer || setList(list))
    return off
  }, [])
  return list
}

/** The window is as high as the card, also while it is hidden, when an observer would say nothing. */
function fitWindow(card: HTMLElement | null) {
  messageBox.resizeWindow({ height: Math.ceil(card?.getBoundingClientRect().height || 55) })
}

async function reportShowing() {
  const { enableTrayFlicker } = await tray.getConfig()
  exposeDot({ _is_flicker: enableTrayFlicker ? '1' : '0' })
}
