/** Why a member may be banned from speaking, as servers and clients number it. */
export const FORBID_VOICE_REASONS: readonly { key: number; label: string }[] = [
  { key: 1, label: '垃圾广告' },
  { key: 2, label: '不当言论' },
  { key: 3, label: '色情低俗' },
  { key: 4, label: '言语攻击' },
  { key: 5, label: '恶意带节奏' },
  { key: 6, label: '其他' },
]

/** For how many seconds; 0 is for good. */
export const FORBID_VOICE_DURATIONS: readonly { key: number; label: string }[] = [
  { key: 60, label: '1分钟' },
  { key: 600, label: '10分钟' },
  { key: 1800, label: '30分钟' },
  { key: 3600, label: '1小时' },
  { key: 28_800, label: '8小时' },
  { key: 86_400, label: '1天' },
  { key: 259_200, label: '3天' },
  { key: 604_800, label: '7天' },
  { key: 2_592_000, label: '30天' },
  { key: 15_552_000, label: '180天' },
  { key: 31_104_000, label: '360天' },
  { key: 0, label: '永久' },
]

/** How somebody came to the blacklist of a channel. */
export const BlacklistOperationSource = {
  FRONT_OPERATION: 0,
  MANAGER_OPERATION: 1,
  SUPER_OPERATION: 2,
  AUDIT_OPERATION: 3,
} as const
