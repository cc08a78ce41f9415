import type { RootState } from '../start/create-store'
import { selectVoiceChannelControl } from './voice-connection'
import { SpeakStatus, VoiceMode } from './voice-settings'

/** Why the user can't open his microphone, in words for him; nothing where he can. */
export function whyNotToSpeak(state: RootState): string | undefined {
  const { canOnWheat, isAllMute, voiceMode } = selectVoiceChannelControl(state)
  if (voiceMode === VoiceMode.team && !canOnWheat) return '当前模式需申请上麦才可说话哦'
  switch (state.common.sound.speakStatus) {
    case SpeakStatus.没有设备:
      return '无麦克风权限或无麦克风接入'
    case SpeakStatus.没有说话权:
      return '你已被禁言，无法上麦说话'
    case SpeakStatus.被禁言:
      return isAllMute
        ? '管理员已开启全员闭麦，暂无法说话'
        : '你已被管理员闭麦，如需解除请联系管理员'
    default:
      return undefined
  }
}
