import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { mergeState } from '../store/merge-state'

interface Editor {
  /** Until the sub-channel's data has arrived. */
  loading: boolean
  /** The message being answered. */
  reply: Record<string, unknown>
  /** By message id. */
  uploadMessageProgress: Record<string, number>
  voiceCd: number
  voiceRateLimit: number
  /** Slow mode of the sub-channel: whether it is on, the pause between messages, the hint. */
  slowSpeedMode: number
  slowSpeedLimitTime: number
  slowSpeedModePlaceHolder: string
  /** A failed message to send again. */
  reSendMessage: Record<string, unknown>
  /** A mention to insert. */
  atSomeone: { id?: string; name?: string; prefix?: '@' }
  PipRightCheckLottery: boolean
  PipRightCheckCollection: boolean
  robotCmd: Record<string, unknown>
  robotMsgMergeTime: number
}

const initialState: Editor = {
  loading: true,
  reply: {},
  uploadMessageProgress: {},
  voiceCd: 0,
  voiceRateLimit: 0,
  slowSpeedMode: 0,
  slowSpeedLimitTime: 0,
  slowSpeedModePlaceHolder: '',
  reSendMessage: {},
  atSomeone: {},
  PipRightCheckLottery: false,
  PipRightCheckCollection: false,
  robotCmd: {},
  robotMsgMergeTime: 1,
}

/** What the chat's input bar needs beside its text. */
export const editorSlice = createSlice({
  name: 'editorSlice',
  initialState,
  reducers: {
    setState(state, { payload }: PayloadAction<{ key: keyof Editor | ''; value: unknown }>) {
      if (payload.key) Object.assign(state, { [payload.key]: payload.value })
    },
    updateState: (state, { payload }: PayloadAction<Partial<Editor>>) => mergeState(state, payload),
    updateProgress(state, { payload }: PayloadAction<Record<string, number>>) {
      Object.assign(state.uploadMessageProgress, payload)
    },
  },
})
