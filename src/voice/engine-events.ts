import type { UnknownAction } from '@reduxjs/toolkit'
import { toast } from 'react-toastify/unstyled'
import type { PageVoiceEvents } from '#bridge/voice/voice-events'
import { modalConfirm } from '../components/ConfirmDialog/modal-confirm'
import { notify } from '../components/ToastHost/notify'
import { defaultLogger } from '../log/page-log'
import { getSingleInstance } from '../services/service-look-up'
import { getStore } from '../store/app-store'
import { GSON } from '../text/json'
import { getUnixTimestamp } from '../text/times'
import { gradeConnection } from './connection-quality'
import type { EngineSettings } from './engine-settings'
import { soundSlice } from './sound'
import { SoundManager } from './sound-manager'
import { SoundType } from './sounds'
import type { VoiceChannelControlService } from './voice-channel-control-service'
import { selectVoiceChannelControl, voiceChannelControlPanelSlice } from './voice-connection'
import { SpeakStatus, ToggleMicStatusReason } from './voice-settings'
import { ZVRTC } from './zv-rtc'

const { connectSuccess, updateConnectInfo, updateNetLostRate, updateOneConnectUserInfo } =
  voiceChannelControlPanelSlice.actions
const sound = soundSlice.actions

const connection = () => selectVoiceChannelControl(getStore().getState())
const dispatch = (action: UnknownAction) => getStore().dispatch(action)

/** Keeps the connection's state in step with the engine. */
export function followEngine(control: VoiceChannelControlService, settings: EngineSettings): void {
  const sounds = getSingleInstance(SoundManager)

  ZVRTC.subscribe('on_join_channel_success', () => {
    if (connection().connectStatus !== 'connecting') return
    const toggleReason = ToggleMicStatusReason.连麦初始化
    dispatch(sound.setLoundnessInStatus({ status: false, toggleReason }))
    dispatch(connectSuccess())
    sounds.soundPlay(SoundType.进入语音子频道, true)
  })
  ZVRTC.subscribe('send-delay', (delay) => {
    if (connection().connectStatus !== 'idle') dispatch(updateConnectInfo(gradeConnection(delay)))
  })
  ZVRTC.subscribe('onAudioNetLostRate', (rate) => {
    const rounded = Math.round(rate * 100) / 100
    if (rounded !== connection().netLostRate) dispatch(updateNetLostRate(rounded))
  })
  followOthers(sounds)
  followMicrophone(settings)
  followDevices(control)
  followEnds(control)
}

function followOthers(sounds: SoundManager) {
  ZVRTC.subscribe('remote_user_joined', () =>
    sounds.soundPlay(SoundType.其他用户进入语音子频道, true),
  )
  ZVRTC.subscribe('remote_user_leaved', () =>
    sounds.soundPlay(SoundType.其他用户离开语音子频道, true),
  )
  const update = (id: number, changes: Parameters<typeof updateOneConnectUserInfo>[0]['changes']) =>
    dispatch(updateOneConnectUserInfo({ sid: connection().secondChannelID, id, changes }))
  ZVRTC.subscribe('remote-user-mute', ({ uid }) =>
    update(uid, { voiceStatus: 0, isVoiceMuted: true }),
  )
  ZVRTC.subscribe('remote-user-unmute', ({ uid }) =>
    update(uid, { voiceStatus: 1, isVoiceMuted: false, lastVoiceUnMuteTime: getUnixTimestamp() }),
  )
}

/** The voice service's answer to a microphone, as JSON. */
interface Refusal {
  error?: number
  msg?: string
}

/** Those that the service explains itself: muted, without a seat, without the right to speak. */
const EXPLAINED = [10007, 10008, 10017]
const OUTDATED = '开启麦克风失败， 当前版本可能存在异常。为确保顺畅使用，请升级到最新版本。'

function followMicrophone(settings: EngineSettings) {
  ZVRTC.subscribe('speaker-status', ({ status: speakStatus }) => {
    if (speakStatus !== SpeakStatus.闭麦) dispatch(sound.setSpeakStatus({ speakStatus }))
  })
  ZVRTC.subscribe('unmute-voice-response', ({ result, response }) => {
    const isOpen = Number(result) === 0
    settings.hasMicrophone(isOpen)
    dispatch(isOpen ? sound.unmuteVoiceSuccess() : sound.unmuteVoiceError())
    if (isOpen) return
    defaultLogger.warn('The microphone stays closed', result, response)
    const { error, msg } = GSON.parse<Refusal>(response)
    if (response === undefined || error === 0) return
    notify('info', EXPLAINED.includes(Number(error)) ? msg || '开麦失败' : OUTDATED)
  })
  // The engine is silent before it asks the service, and stays so without its consent.
  ZVRTC.subscribe('mute-voice-response', ({ result, response }) => {
    settings.hasMicrophone(false)
    dispatch(sound.muteVoiceSuccess())
    if (Number(result) !== 0)
      defaultLogger.warn('The service has not closed the microphone', result, response)
  })
}

/** One of each kind, with the newest text. */
function showDeviceChangeToast(kind: 'input' | 'output', text: string) {
  if (toast.isActive(kind)) toast.update(kind, { render: text })
  else toast.info(text, { toastId: kind })
}

function followDevices(control: VoiceChannelControlService) {
  ZVRTC.subscribe('audio-input-device-change', (change) => {
    const { currentDeviceInfo: device, isSwitched, isMoved } = change
    if (!isSwitched || !device?.label) return
    showDeviceChangeToast('input', `输入设备已切换至: ${device.label}`)
    dispatch(sound.updateCurrentInputDevice(device))
    // Whoever talks goes on talking into the one that he has chosen.
    if (isMoved) return
    const toggleReason = ToggleMicStatusReason.插入设备
    dispatch(sound.setLoundnessInStatus({ status: false, toggleReason }))
  })
  ZVRTC.subscribe('audio-output-device-change', ({ currentDeviceInfo: device, isSwitched }) => {
    if (!isSwitched) return
    if (!device?.label) {
      showDeviceChangeToast('output', '输出设备已拔出')
      return
    }
    showDeviceChangeToast('output', `输出设备已切换至: ${device.label}`)
    dispatch(sound.updateCurrentOutputDevice(device))
  })
  ZVRTC.subscribe('audio-input-detect-result', ({ status }) => {
    if (!status) control.syncDevices()
  })

  let isTold = false
  ZVRTC.subscribe('audio-device-detect', ({ audioinput_found }) => {
    if (audioinput_found) return
    const toggleReason = ToggleMicStatusReason.没有设备
    dispatch(sound.setLoundnessInStatus({ status: false, toggleReason }))
    if (isTold) return
    isTold = true
    modalConfirm({
      title: '无麦克风接入',
      content: '找不到麦克风设备，连麦伙伴听不到你的声音哦~',
      noCancel: true,
      width: 420,
      onGone: () => {
        isTold = false
      },
    })
  })
}

const KICKED_OUT = '你已被踢出语音频道'

/** The engine has left by itself. Events that come after the user has hung up are no news. */
function followEnds(control: VoiceChannelControlService) {
  const onEnd = (names: readonly (keyof PageVoiceEvents)[], tell: () => void) => {
    for (const name of names) {
      ZVRTC.subscribe(name, () => {
        if (connection().connectStatus !== 'idle') tell()
      })
    }
  }
  onEnd(['force-leave-channel', 'force-channel-leave-channel'], () => {
    control.showConfirmLeaveChannelModal(KICKED_OUT)
    closeMenus()
  })
  onEnd(['device-change', 'channel-switch', 'repeated-join'], () => {
    control.resetVoiceChannel()
    notify('info', KICKED_OUT)
    closeMenus()
  })
  onEnd(['publish-failed', 'websock-closed'], () => {
    control.resetVoiceChannel()
    notify('info', '网络异常，连接已断开')
  })
}

/** They may be about the room that has gone. */
const closeMenus = () => document.body.dispatchEvent(new PointerEvent('pointerdown'))
