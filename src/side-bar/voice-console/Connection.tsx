import { URL_SOURCE } from '#common/url-source'
import { RouteService } from '../../channels/entering/route-service'
import { selectFirstChannelById } from '../../channels/first-channels'
import { selectSubChannelInfoById } from '../../channels/rooms/sub-channels'
import { readPlace } from '../../channels/visit/place'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { useLingering } from '../../components/useLingering'
import { useService } from '../../services/service-look-up'
import { useAppSelector } from '../../store/app-hooks'
import { useLockFn } from '../../timing/useLockFn'
import { VoiceChannelControlService } from '../../voice/voice-channel-control-service'
import { useVoiceChannelControl } from '../../voice/voice-connection'
import { voiceDots } from '../../voice/voice-dots'
import styles from './voice-console.module.css'

/** Where the user talks, how well it works, and the way out. */
export function Connection() {
  const control = useService(VoiceChannelControlService)
  const exit = useLockFn(() => {
    voiceDots.clickExit()
    return control.hangUp('用户点击退出')
  })
  return (
    <div className={styles.connection}>
      <div className={styles.line}>
        <VoiceConnectState />
        <IconButton label="退出语音子频道" className={styles.exit ?? ''} onClick={exit}>
          <Icon type="hang-up" size={18} />
        </IconButton>
      </div>
      <Path />
    </div>
  )
}

function Path() {
  const routes = useService(RouteService)
  const { firstChannelID: fid, secondChannelID: sid } = useVoiceChannelControl()
  const path = useAppSelector((state) => {
    const channel = selectFirstChannelById(state, fid)?.name ?? ''
    return `${channel}/${selectSubChannelInfoById(state, sid)?.secondChannelName ?? ''}`
  })
  function go() {
    voiceDots.clickPath()
    const { firstChannelId, secondChannelId } = readPlace()
    if (firstChannelId !== fid || secondChannelId !== sid)
      routes.jumpToChannel(fid, sid, URL_SOURCE.左侧频道列表)
  }
  return (
    <button type="button" className={styles.path} data-hint={path} onClick={go}>
      {path}
    </button>
  )
}

const HIDE_AFTER = 300

/** A figure only for a delay that was measured. */
const toFigure = (delay = 0) => (delay > 0 ? `${delay}ms` : '')

function VoiceConnectState() {
  const { connectInfo, netLostRate = 0 } = useVoiceChannelControl()
  const { delay, describe, type = 'default' } = connectInfo
  const { isOpen, show, hide } = useLingering(HIDE_AFTER)
  return (
    <div className={styles.state} data-type={type} onPointerEnter={show} onPointerLeave={hide}>
      <output>{describe}</output>
      <small>{toFigure(delay)}</small>
      {isOpen && (
        <dl className={styles.details}>
          <div>
            <Icon type="computer" size={24} />
            <span>电脑</span>
          </div>
          <p>
            延迟：{toFigure(delay) || '--'}
            <br />
            丢包率：{netLostRate}%
          </p>
          <div>
            <Icon type="server" size={24} />
            <span>语音服务器</span>
          </div>
        </dl>
      )}
    </div>
  )
}
