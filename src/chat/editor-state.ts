import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import type { MSG_TYPE } from '../im/element-numbers'
import type { ChatListMessage } from '../messages/chat-list-message'
import { mergeState } from '../store/merge-state'

/** A message that the user wants to answer. */
export interface ReplyRequest {
  prefix: '@'
  /** Its sender. */
  id: string
  name: string
  /** With the server's id. */
  message: ChatListMessage
}

/** A failed message that the user wants to send again. */
export interface ResendRequest {
  ID: string
  type: MSG_TYPE
  payload: Record<string, unknown>
  customData: object
}

export interface EditorState {
  /** Until the sub-channel's data has arrived. */
  loading: boolean
  /** Whether the last request for them was answered. */
  isAnswered: boolean
  /** Counts the answers. */
  answers: number
  reply: ReplyRequest | Record<string, never>
  /** By message id. */
  uploadMessageProgress: Record<string, number>
  voiceCd: number
  voiceRateLimit: number
  /** Slow mode of the sub-channel: whether it is on, the pause between messages, the hint. */
  slowSpeedMode: number
  slowSpeedLimitTime: number
  slowSpeedModePlaceHolder: string
  reSendMessage: ResendRequest | Record<string, never>
  /** A mention to insert. */
  atSomeone: { id?: string; name?: string; prefix?: '@'; userType?: number; headUrl?: string }
  PipRightCheckLottery: boolean
  PipRightCheckCollection: boolean
  robotCmd: Record<string, unknown>
  robotMsgMergeTime: number
}

const initialState: EditorState = {
  loading: true,
  isAnswered: false,
  answers: 0,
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
    setState(state, { payload }: PayloadAction<{ key: keyof EditorState | ''; value: unknown }>) {
      if (payload.key) Object.assign(state, { [payload.key]: payload.value })
    },
    updateState: (state, { payload }: PayloadAction<Partial<EditorState>>) =>
      mergeState(state, payload),
    updateProgress(state, { payload }: PayloadAction<Record<string, number>>) {
      Object.assign(state.uploadMessageProgress, payload)
    },
    endProgress(state, { payload: id }: PayloadAction<string>) {
      delete state.uploadMessageProgress[id]
    },
  },
})
