/** The hint sounds, in the order of the settings dialog. */
export const SoundType = {
  新消息通知: 'hint',
  进入语音子频道: 'join',
  离开语音子频道: 'speak',
  其他用户进入语音子频道: 'speak4',
  其他用户离开语音子频道: 'speak5',
  关闭麦克风: 'speak6',
  打开麦克风: 'speak7',
  耳机静音: 'speak8',
  取消耳机静音: 'speak9',
  开始按键说话: 'speak10',
  结束按键说话: 'speak11',
} as const
export type SoundType = (typeof SoundType)[keyof typeof SoundType]

export interface HintSound {
  urlKey: SoundType
  /** Whether the sound is switched on. */
  isHit: boolean
  type: SoundType
  name: string
  /** The sound's number in analytics. */
  dotId: number
}

const OFF_AT_FIRST: SoundType[] = [
  SoundType.其他用户进入语音子频道,
  SoundType.其他用户离开语音子频道,
]

export const SOUND_CONFIG: readonly HintSound[] = Object.entries(SoundType).map(
  ([name, urlKey], index) => ({
    urlKey,
    isHit: !OFF_AT_FIRST.includes(urlKey),
    type: urlKey,
    name,
    dotId: index + 1,
  }),
)
