import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { watchExposure } from '../../analytics/TrackerExposure'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { loadedLater } from '../../components/loaded-later'
import { useService } from '../../services/service-look-up'
import { useAppDispatch } from '../../store/app-hooks'
import { LoundnessIn } from '../../voice/controls/LoundnessIn'
import { LoundnessOut } from '../../voice/controls/LoundnessOut'
import { VoiceChannelControlService } from '../../voice/voice-channel-control-service'
import { useVoiceChannelControl } from '../../voice/voice-connection'
import { voiceDots } from '../../voice/voice-dots'
import { titleBarSlice } from '../../window/title-bar'
import { Connection } from './Connection'
import { SpeakModeSelector } from './SpeakModeSelector'
import { useVoiceChannelPagePv } from './useVoiceChannelPagePv'
import styles from './voice-console.module.css'

const VOICE_PAGE = 1

const MicTestDialog = loadedLater(async () => (await import('./MicTestDialog')).MicTestDialog)

/** How the user talks, wherever he is in the application. It stands as long as the side bar. */
export function VoiceChannelControlPanel({ visible }: { visible: boolean }) {
  const dispatch = useAppDispatch()
  const control = useService(VoiceChannelControlService)
  const isLive = useVoiceChannelControl('connectStatus') !== 'idle'
  const frame = useExposure(visible)
  useEffect(() => control.keepWhileShown(), [control])
  useConnectionViews()

  function openVoiceSetting() {
    voiceDots.clickSettings()
    const request = { settingContentKey: VOICE_PAGE, isSetting: true }
    dispatch(titleBarSlice.actions.toggleSetting(request))
  }
  return (
    <section
      ref={frame}
      aria-label="语音"
      data-live={isLive || undefined}
      className={styles.console}
    >
      {isLive && <Connection />}
      <div className={styles.settings}>
        <SpeakModeSelector />
        <LoundnessIn />
        <LoundnessOut />
        <IconButton label="语音设置" className={styles.button ?? ''} onClick={openVoiceSetting}>
          <Icon type="base-setting" size={18} />
        </IconButton>
      </div>
      <MicTest />
    </section>
  )
}

/** Its code comes with the first test. */
function MicTest() {
  const isOpen = useVoiceChannelControl('showTestMicDialog')
  const [wasOpen, setWasOpen] = useState(isOpen)
  if (isOpen && !wasOpen) setWasOpen(true)
  return wasOpen && <MicTestDialog open={isOpen} />
}

/** Told once it was seen, and again whenever it comes back or a connection comes or goes. */
function useExposure(isVisible: boolean) {
  const frame = useRef<HTMLElement>(null)
  const [wasSeen, setSeen] = useState(false)
  useEffect(() => {
    if (wasSeen || !frame.current) return
    return watchExposure(frame.current, () => setSeen(true))
  }, [wasSeen])
  const isConnected = useVoiceChannelControl('connectStatus') === 'connected'
  // biome-ignore lint/correctness/useExhaustiveDependencies: both states are news
  useEffect(() => {
    if (wasSeen && isVisible) voiceDots.exposeConsole()
  }, [wasSeen, isVisible, isConnected])
  return frame
}

function useConnectionViews() {
  const { enterLoadTime, result } = useVoiceChannelControl('connectDotInfo')
  const report = useEffectEvent(
    (view: Parameters<Parameters<typeof useVoiceChannelPagePv>[0]>[0]) => {
      const { isLeavePage, event_id, type, ext } = view
      const { _dura, _need_password: _msg, ...place } = ext
      voiceDots.pageView({
        event_id,
        type,
        ...(_dura !== undefined && { dur: Number(_dura) }),
        ext: {
          ...place,
          _msg,
          _load_time: isLeavePage ? '' : enterLoadTime,
          _click_results: isLeavePage ? '' : (result ?? '2#网络异常'),
        },
      })
    },
  )
  useVoiceChannelPagePv(report)
}
