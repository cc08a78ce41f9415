/** Whether the user may write in the open room. The server refuses messages by the same codes. */
export const SpeakState = {
  FREE: 0,
  VISITOR: 10100,
  NO_RIGHT: 10103,
  SLOW_MODE: 10104,
  MUTED: 10106,
  NOT_CERTIFIED: 10107,
  NO_PHONE: 10108,
  BANNED: 10114,
} as const

export type SpeakState = (typeof SpeakState)[keyof typeof SpeakState]

/** What stands in the bar's place while the user can't write. */
export const SPEAK_STATE_VALUE: Partial<Record<SpeakState, string>> = {
  [SpeakState.VISITOR]: '你尚未加入，无法在本频道内发言',
  [SpeakState.NO_RIGHT]: '你没有权限在该子频道内发言',
  [SpeakState.MUTED]: '您已被全局禁言',
  [SpeakState.NOT_CERTIFIED]: '实名认证才可以发言',
  [SpeakState.NO_PHONE]: '绑定手机号才可以发言',
  [SpeakState.BANNED]: 'Zerva账号被封禁',
}

/** All that decides it. Times are in seconds. */
export interface Standing {
  isInside: boolean
  maySpeak: boolean
  isMuted: boolean
  slowSpeedMode: number
  /** Unix time. */
  slowSpeedLimitTime: number
  /** When this was learned, by the user's clock in milliseconds. */
  since: number
}

/** The server's answer to a message. It holds until something changes in the user's standing. */
export interface Refusal {
  code: SpeakState
  standing: Standing
}

export const isSpeakState = (code: number): code is SpeakState =>
  Object.values<number>(SpeakState).includes(code)

/** When slow mode lets the user write again, in milliseconds. A clock that is off adds no waiting. */
export const slowModeEnd = ({ slowSpeedLimitTime, slowSpeedMode, since }: Standing): number =>
  Math.min(slowSpeedLimitTime * 1000, since + slowSpeedMode * 1000)

export function speakStateOf(
  standing: Standing,
  refusal: Refusal | undefined,
  now: number,
): SpeakState {
  if (standing.isMuted) return SpeakState.MUTED
  if (refusal?.standing === standing) return refusal.code
  if (!standing.isInside) return SpeakState.VISITOR
  if (!standing.maySpeak) return SpeakState.NO_RIGHT
  return slowModeEnd(standing) > now ? SpeakState.SLOW_MODE : SpeakState.FREE
}

/** Of a waiting time in milliseconds: "00:59", an hour as "60:00", more as "01:00:01". */
export function timeFormat(waiting: number, withHours = false): string {
  const seconds = Math.floor(waiting / 1000)
  const hours = Math.floor(seconds / 3600)
  if (seconds === 3600) return '60:00'
  const parts = [Math.floor(seconds / 60) % 60, seconds % 60]
  if (hours > 0 || withHours) parts.unshift(hours)
  return parts.map((part) => String(part).padStart(2, '0')).join(':')
}
