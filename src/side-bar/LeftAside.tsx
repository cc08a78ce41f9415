import type { MouseEvent } from 'react'
import { InteractServices } from '../services/dialog-bus/interact-services'
import { useService } from '../services/service-look-up'
import { useLoginStore } from '../signin/my-user-info'
import { SubChannelColumn } from './column/SubChannelColumn'
import { HotKeyTip } from './HotKeyTip'
import styles from './LeftAside.module.css'
import { MainMenu } from './main-menu/MainMenu'

/** The window's left side. Its second column belongs to the open channel. */
export function LeftAside({ mode }: { mode: 'default' | 'simple' }) {
  const isSignedIn = useLoginStore('loginStatus') === 'success'
  const bus = useService(InteractServices)

  function openMenu(event: MouseEvent) {
    event.preventDefault()
    // Dialogs that the side bar holds are no part of it for the pointer.
    if (event.target instanceof Element && event.target.closest('[role="dialog"]')) {
      event.stopPropagation()
      return
    }
    bus.emit('SHOW_DIALOG', { type: 'showLeftAsideMouseRightMenu', event: event.nativeEvent })
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: its rows offer the same by keyboard
    <div className={styles.aside} onContextMenu={openMenu}>
      <MainMenu />
      <SubChannelColumn hidden={mode === 'simple' || !isSignedIn} />
      <HotKeyTip />
    </div>
  )
}
