import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { Icon } from '../../components/Icon/Icon'
import { notify } from '../../components/ToastHost/notify'
import { ZVSvgaPlayer } from '../../components/zv-svgaplayer/ZVSvgaPlayer'
import { useService } from '../../services/service-look-up'
import { useAppDispatch } from '../../store/app-hooks'
import { ProgressBar } from '../../voice/controls/ProgressBar'
import { VolumeControl } from '../../voice/controls/VolumeControl'
import { soundSlice, useSoundSetting } from '../../voice/sound'
import { VoiceChannelControlService } from '../../voice/voice-channel-control-service'
import { voiceDots } from '../../voice/voice-dots'
import { PlaceType, SpeakStatus } from '../../voice/voice-settings'
import speaking from './speaking.svga?url'
import styles from './status-bar.module.css'

const { 正常, 闭麦, 说话中, 被禁言, 没有说话权, 没有设备 } = SpeakStatus
const LOUDEST = 300

/** Why the microphone stays closed, and how that looks. */
const OBSTACLES: Partial<Record<SpeakStatus, string>> = {
  [没有设备]: '无麦克风权限或无麦克风接入',
  [被禁言]: '你已被强制闭麦，请联系管理员处理',
  [没有说话权]: '你无权麦上发言',
}

/** Opens and closes the microphone, also for as long as F2 is held. */
export function VoiceBarMicButton() {
  const dispatch = useAppDispatch()
  const control = useService(VoiceChannelControlService)
  const { loundnessInStatus, speakStatus, inputVolume } = useSoundSetting()
  const obstacle = OBSTACLES[speakStatus]
  const isOpen = !obstacle && loundnessInStatus
  const state = isOpen ? (speakStatus === 说话中 ? 说话中 : 正常) : 闭麦

  function toggle() {
    if (obstacle) {
      notify('info', obstacle)
      return
    }
    if (isOpen) voiceDots.clickBar('160102206004')
    control.toggleLoundnessInStatus(!isOpen)
  }
  useHeldKey(!obstacle && !isOpen, (isHeld) => {
    if (isHeld) voiceDots.clickBar('160102206007')
    if (isHeld || isOpen) control.toggleLoundnessInStatus(isHeld)
  })
  function changeVolume(volume: number) {
    if (volume <= 0) control.toggleLoundnessInStatus(false)
    dispatch(soundSlice.actions.setInputVolume(volume))
  }
  return (
    <div className={styles.microphone}>
      <VolumeControl
        place={PlaceType.中控台}
        label={obstacle ?? (isOpen ? '关闭麦克风' : '打开麦克风')}
        icon={
          obstacle ? (
            'mic-forbidden'
          ) : (
            <>
              <span hidden={state !== 正常}>
                <Icon type="mic" size={24} />
              </span>
              <span hidden={state !== 闭麦}>
                <Icon type="mic-mute" size={24} />
              </span>
              <span hidden={state !== 说话中}>
                <ZVSvgaPlayer url={speaking} width={24} height={24} />
              </span>
            </>
          )
        }
        state={obstacle ? 'forbidden' : isOpen ? undefined : 'off'}
        onClick={toggle}
        volume={
          isOpen && (
            <ProgressBar
              label="麦克风音量"
              max={LOUDEST}
              defaultValue={inputVolume}
              onChangeComplete={changeVolume}
            />
          )
        }
      />
      {!obstacle && !isOpen && (
        <>
          <small>长按F2说话</small>
          <VoiceBarSpeakTip />
        </>
      )}
    </div>
  )
}

/** Follows F2 from where it may be pressed until it comes up, or can't be followed any more. */
function useHeldKey(mayBegin: boolean, onChange: (isHeld: boolean) => void) {
  const isHeld = useRef(false)
  const change = useEffectEvent((isDown: boolean) => {
    if (isDown === isHeld.current || (isDown && !mayBegin)) return
    isHeld.current = isDown
    onChange(isDown)
  })
  useEffect(() => {
    const press = ({ key }: KeyboardEvent) => key === 'F2' && change(true)
    const release = ({ key }: KeyboardEvent) => key === 'F2' && change(false)
    const lose = () => change(false)
    addEventListener('keydown', press)
    addEventListener('keyup', release)
    addEventListener('blur', lose)
    return () => {
      removeEventListener('keydown', press)
      removeEventListener('keyup', release)
      removeEventListener('blur', lose)
    }
  }, [])
}

const TIP_SEEN = 'CHANNEL_VOICE_SPEAK_TIP'
const TIP_SHOWN_FOR = 10_000

/** Once for each installation. */
function VoiceBarSpeakTip() {
  const [isShown, setShown] = useState(() => !localStorage.getItem(TIP_SEEN))
  useEffect(() => {
    if (!isShown) return
    localStorage.setItem(TIP_SEEN, 'true')
    const timer = setTimeout(() => setShown(false), TIP_SHOWN_FOR)
    return () => clearTimeout(timer)
  }, [isShown])
  return isShown && <span className={styles.tip}>点击这里可以说话</span>
}
