import { uniq } from 'es-toolkit'
import { SpeakStatus, ToggleMicStatusReason } from './voice-settings'

export interface Microphone {
  speakStatus: SpeakStatus
  /** What keeps the microphone closed. */
  micPerm: SpeakStatus[]
  loundnessInStatus: boolean
}

/** What outranks what when several things keep the microphone closed. */
const RANKS: SpeakStatus[] = [
  SpeakStatus.没有说话权,
  SpeakStatus.被禁言,
  SpeakStatus.没有设备,
  SpeakStatus.闭麦,
]

export function calcSpeakStatus(codes: readonly SpeakStatus[]): SpeakStatus {
  return RANKS.find((code) => codes.includes(code)) ?? codes[0] ?? SpeakStatus.正常
}

const RIGHT_WITHDRAWN: SpeakStatus[] = [SpeakStatus.被禁言, SpeakStatus.没有说话权]
const NOT_TO_BE_OPENED_BY_HAND: SpeakStatus[] = [...RIGHT_WITHDRAWN, SpeakStatus.没有设备]

/** The microphone after a wish, or a reason, to open or close it; nothing where that is refused. */
export function switchMicrophone(
  { speakStatus, micPerm, loundnessInStatus }: Microphone,
  reason: ToggleMicStatusReason,
  wanted?: boolean,
): Microphone | undefined {
  const without = (...codes: SpeakStatus[]) => micPerm.filter((code) => !codes.includes(code))
  const isOpen = wanted ?? loundnessInStatus
  const closed = isOpen ? [] : [SpeakStatus.闭麦]
  const after = (opens: boolean, reasons: SpeakStatus[]): Microphone => ({
    loundnessInStatus: opens,
    micPerm: uniq(reasons),
    speakStatus: calcSpeakStatus(reasons),
  })

  switch (reason) {
    case ToggleMicStatusReason.手动切换:
      if (NOT_TO_BE_OPENED_BY_HAND.includes(speakStatus)) return undefined
      return wanted ? after(true, []) : after(false, [...micPerm, SpeakStatus.闭麦])
    case ToggleMicStatusReason.被禁言:
    case ToggleMicStatusReason.没有说话权:
      return after(false, [...without(...RIGHT_WITHDRAWN), reason])
    case ToggleMicStatusReason.没有设备:
      return after(false, [...micPerm, reason])
    case ToggleMicStatusReason.插入设备:
      return after(false, without(SpeakStatus.没有设备))
    case ToggleMicStatusReason.组队模式下麦:
      return after(false, [...micPerm, SpeakStatus.闭麦])
    case ToggleMicStatusReason.切换为正常: {
      const noDevice = micPerm.filter((code) => code === SpeakStatus.没有设备)
      return after(isOpen, [...noDevice, ...closed])
    }
    case ToggleMicStatusReason.连麦初始化:
      return after(isOpen, closed)
    default:
      return after(isOpen, micPerm)
  }
}
