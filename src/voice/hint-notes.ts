import { SoundType } from './sounds'

/** Frequency in hertz, then start and length in seconds. */
type Note = readonly [frequency: number, start: number, length: number]

const [C5, D5, E5, G5, A5, C6, D6, E6] = [523, 587, 659, 784, 880, 1047, 1175, 1319]

/** Short and soft: up for what begins, down for what ends. */
export const HINT_NOTES: Record<SoundType, readonly Note[]> = {
  [SoundType.新消息通知]: [
    [A5, 0, 0.14],
    [D6, 0.09, 0.28],
  ],
  [SoundType.进入语音子频道]: [
    [C5, 0, 0.16],
    [E5, 0.08, 0.16],
    [G5, 0.16, 0.28],
  ],
  [SoundType.离开语音子频道]: [
    [G5, 0, 0.16],
    [E5, 0.08, 0.16],
    [C5, 0.16, 0.28],
  ],
  [SoundType.其他用户进入语音子频道]: [
    [E5, 0, 0.1],
    [A5, 0.07, 0.2],
  ],
  [SoundType.其他用户离开语音子频道]: [
    [A5, 0, 0.1],
    [E5, 0.07, 0.2],
  ],
  [SoundType.关闭麦克风]: [
    [C6, 0, 0.07],
    [G5, 0.06, 0.12],
  ],
  [SoundType.打开麦克风]: [
    [G5, 0, 0.07],
    [C6, 0.06, 0.12],
  ],
  [SoundType.耳机静音]: [
    [G5, 0, 0.07],
    [D5, 0.06, 0.14],
  ],
  [SoundType.取消耳机静音]: [
    [D5, 0, 0.07],
    [G5, 0.06, 0.14],
  ],
  [SoundType.开始按键说话]: [[E6, 0, 0.09]],
  [SoundType.结束按键说话]: [[A5, 0, 0.09]],
}
