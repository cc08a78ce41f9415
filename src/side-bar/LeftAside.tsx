import { type MouseEvent, memo } from 'react'
import { loadedLater } from '../components/loaded-later'
import { InteractServices } from '../services/dialog-bus/interact-services'
import { useService } from '../services/service-look-up'
import { useLoginStore } from '../signin/my-user-info'
import { SubChannelColumn } from './column/SubChannelColumn'
import { HotKeyTip } from './HotKeyTip'
import styles from './LeftAside.module.css'
import { MainMenu } from './main-menu/MainMenu'

/** Nobody can talk before it is there. */
const VoiceConsole = loadedLater(async () => {
  const [{ startVoice }, { VoiceChannelControlPanel }] = await Promise.all([
    import('../voice/start-voice'),
    import('./voice-console/VoiceChannelControlPanel'),
  ])
  startVoice()
  return VoiceChannelControlPanel
})

/** The window's left side. Its second column belongs to the open channel. */
export const LeftAside = memo(function LeftAside({ mode }: { mode: 'default' | 'simple' }) {
  const isSignedIn = useLoginStore('loginStatus') === 'success'
  const bus = useService(InteractServices)
  const isHidden = mode === 'simple' || !isSignedIn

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
      <SubChannelColumn hidden={isHidden}>
        <VoiceConsole visible={!isHidden} />
      </SubChannelColumn>
      <HotKeyTip />
    </div>
  )
})
