import { useCurrentVisitChannelID } from '../channels/visit/current-visit'
import { Icon } from '../components/Icon/Icon'
import { IconButton } from '../components/IconButton/IconButton'
import { useService } from '../services/service-look-up'
import { ChannelVoiceListServices } from '../voice/channel-voice-list-services'
import { VoiceChannelControlService } from '../voice/voice-channel-control-service'
import { useVoiceChannelControl } from '../voice/voice-connection'
import styles from './voice-room.module.css'

/** The way into the conversation of the open room. */
export function EnterBar() {
  const control = useService(VoiceChannelControlService)
  const list = useService(ChannelVoiceListServices)
  const secondChannelId = useCurrentVisitChannelID('secondChannelId')
  const { connectStatus, secondChannelID, wantedID } = useVoiceChannelControl()
  const connectingID = connectStatus === 'connecting' ? secondChannelID : undefined
  const isConnecting = [wantedID, connectingID].includes(secondChannelId)

  async function enter() {
    await control.connectCurrentVoiceChannel()
    list.getFirstChannelList(true)
  }
  if (isConnecting) {
    return (
      <div className={styles.bar}>
        <Icon type="loading" size={16} className={styles.turning ?? ''} />
        <output>连接中...</output>
        <IconButton
          label="挂断"
          className={styles.hangUp ?? ''}
          onClick={() => control.stopConnecting()}
        >
          <Icon type="hang-up" size={18} />
        </IconButton>
      </div>
    )
  }
  return (
    <button type="button" className={styles.bar} onClick={enter}>
      进入语音聊天
    </button>
  )
}
