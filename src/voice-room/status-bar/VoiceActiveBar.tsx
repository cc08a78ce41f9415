import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { RouteService } from '../../channels/entering/route-service'
import { useSecondChannelInfoByID } from '../../channels/rooms/sub-channels'
import { readPlace } from '../../channels/visit/place'
import { Avatar } from '../../components/Avatar/Avatar'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { useService } from '../../services/service-look-up'
import { useLoginStore } from '../../signin/my-user-info'
import { getStore } from '../../store/app-store'
import { useLockFn } from '../../timing/useLockFn'
import { CONNECT_STATUS, gradeConnection } from '../../voice/connection-quality'
import { LoundnessOut } from '../../voice/controls/LoundnessOut'
import { VoiceChannelControlService } from '../../voice/voice-channel-control-service'
import { selectVoiceChannelControl, useVoiceChannelControl } from '../../voice/voice-connection'
import { voiceDots } from '../../voice/voice-dots'
import { ZVRTC } from '../../voice/zv-rtc'
import styles from './status-bar.module.css'
import { VoiceBarMicButton } from './VoiceBarMicButton'
import { VoiceBarSettingsDialog } from './VoiceBarSettingsDialog'

interface VoiceActiveBarProps {
  firstChannelId: number
  secondChannelId: number
  /** Whether the room's page goes as well when the conversation ends. */
  isVoiceChannel: boolean
  /** The conversation has ended, whoever ended it. */
  resetVoiceChannel?: () => void
}

/** One conversation by itself: it begins with the bar and ends with it. */
export function VoiceActiveBar(props: VoiceActiveBarProps) {
  const { firstChannelId, secondChannelId } = props
  const control = useService(VoiceChannelControlService)
  const routes = useService(RouteService)
  const name = useSecondChannelInfoByID(secondChannelId)?.secondChannelName
  const avatar = useLoginStore('avatar')
  const [settingsPage, setSettingsPage] = useState<0 | 1>()
  useConversation(props)
  useEffect(() => {
    const showDevices = () => setSettingsPage(1)
    const subscriptions = [
      ZVRTC.subscribe('audio-input-device-change', showDevices),
      ZVRTC.subscribe('audio-output-device-change', showDevices),
      ZVRTC.subscribe('audio-input-detect-result', ({ status }) => status || showDevices()),
    ]
    return () => subscriptions.forEach((each) => void each.unsubscribe())
  }, [])
  const hangUp = useLockFn(() => {
    voiceDots.clickBar('160102206006')
    return control.hangUp('user actively hangs up')
  })
  return (
    <section aria-label="语音状态" className={styles.bar}>
      <button
        type="button"
        className={styles.header}
        onClick={() => routes.jumpToChannel(firstChannelId, secondChannelId)}
      >
        <Avatar src={avatar} size={36} alt="" />
        <Connect />
        <span className={styles.name}>{name || '语音频道'}</span>
      </button>
      <div className={styles.buttons}>
        <VoiceBarMicButton />
        <LoundnessOut onToggle={(isOn) => isOn || voiceDots.clickBar('160102206005')} />
        <IconButton label="挂断" className={styles.hangUp ?? ''} onClick={hangUp}>
          <Icon type="hang-up" size={18} />
        </IconButton>
        <IconButton label="更多" onClick={() => setSettingsPage(0)}>
          <Icon type="more" size={18} />
        </IconButton>
      </div>
      {settingsPage !== undefined && (
        <VoiceBarSettingsDialog
          page={settingsPage}
          onChoosePage={setSettingsPage}
          onClose={() => setSettingsPage(undefined)}
        />
      )}
    </section>
  )
}

function useConversation(props: VoiceActiveBarProps) {
  const { firstChannelId, secondChannelId, isVoiceChannel, resetVoiceChannel } = props
  const control = useService(VoiceChannelControlService)
  const routes = useService(RouteService)
  const { connectStatus, secondChannelID } = useVoiceChannelControl()
  const isLive = connectStatus !== 'idle' && secondChannelID === secondChannelId
  const wasLive = useRef(false)
  const end = useEffectEvent(() => {
    if (isVoiceChannel && wasLive.current) routes.leaveSubChannel(readPlace().firstChannelId)
    resetVoiceChannel?.()
  })

  useEffect(() => {
    if (wasLive.current && !isLive) end()
    wasLive.current = isLive
  }, [isLive])
  useEffect(() => {
    let isShown = true
    const isThere = () => {
      const { connectStatus, secondChannelID } = selectVoiceChannelControl(getStore().getState())
      return connectStatus !== 'idle' && secondChannelID === secondChannelId
    }
    control
      .connectVoiceChannel({ firstChannelID: firstChannelId, secondChannelID: secondChannelId })
      // He may not go there, or has thought better of it.
      .then(() => isShown && !isThere() && !wasLive.current && end())
    return () => {
      isShown = false
      if (isThere()) control.disconnectVoiceChannel('状态栏关闭')
    }
  }, [control, firstChannelId, secondChannelId])
}

/** How good the connection is. */
function Connect() {
  const [{ delay, describe, type }, setQuality] = useState<ReturnType<typeof gradeConnection>>(
    CONNECT_STATUS.default,
  )
  useEffect(() => {
    const subscription = ZVRTC.subscribe('send-delay', (sent) => setQuality(gradeConnection(sent)))
    return () => subscription.unsubscribe()
  }, [])
  return (
    <span className={styles.quality} data-type={type}>
      <output>{describe}</output>
      {delay > 0 && <small>{delay}ms</small>}
    </span>
  )
}
