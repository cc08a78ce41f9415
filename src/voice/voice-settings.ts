export const INPUT_TYPE = { 自由发言: 1, 按键说话: 2 } as const
export type INPUT_TYPE = (typeof INPUT_TYPE)[keyof typeof INPUT_TYPE]

export const VOICE_EFFECT_MODE = { 开黑模式: 1, K歌模式: 2, 降噪模式: 3 } as const
export type VOICE_EFFECT_MODE = (typeof VOICE_EFFECT_MODE)[keyof typeof VOICE_EFFECT_MODE]

/** Slots of the stored hotkeys. The names are those under which the host registers them. */
export const HOT_KEY_TYPE = { 设置说话快捷键: 0, 静音快捷键: 1, 麦克风快捷键: 2 } as const
export type HOT_KEY_TYPE = (typeof HOT_KEY_TYPE)[keyof typeof HOT_KEY_TYPE]

export const SpeakStatus = {
  正常: 1,
  闭麦: 2,
  说话中: 3,
  被禁言: 4,
  没有说话权: 5,
  没有设备: 6,
  全员闭麦: 7,
} as const
export type SpeakStatus = (typeof SpeakStatus)[keyof typeof SpeakStatus]

export const ToggleMicStatusReason = {
  手动切换: 0,
  被禁言: 4,
  没有说话权: 5,
  没有设备: 6,
  插入设备: 7,
  组队模式下麦: 8,
  切换为正常: 9,
  连麦初始化: 10,
} as const
export type ToggleMicStatusReason =
  (typeof ToggleMicStatusReason)[keyof typeof ToggleMicStatusReason]

/** Where a volume control sits. */
export const PlaceType = { 中控台: 1, 卡片: 2 } as const
export type PlaceType = (typeof PlaceType)[keyof typeof PlaceType]

export const VoiceMode = { free: 1, team: 2 } as const
export type VoiceMode = (typeof VoiceMode)[keyof typeof VoiceMode]

export const VoiceModeList = { 1: '自由模式', 2: '组队模式' } as const

export const VoiceModeTipsList = { 1: '允许全部成员开麦', 2: '新进入成员需申请开麦' } as const

export const VoiceModeConfirmTipsList = {
  1: '是否切换成“自由模式”，切换后子频道内所有人可自由说话',
  2: '是否切换成“组队模式”，切换后新进入成员需申请上麦才可说话',
} as const
