import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import type { ChatListMessage } from '../../messages/chat-list-message'
import { useAppSelector } from '../../store/app-hooks'

/** A pin as the web API lists it. */
export interface TopMessageRecord {
  msgSeq: number
}

interface TopMessage {
  /** 1 while the panel also shows the earlier pins. */
  topPanelStatus: number
  currentTopMsg?: TopMessageRecord | undefined
  currentTopMsgData?: ChatListMessage | undefined
  /** Nobody could say what is pinned. */
  hasCurrentFailed: boolean
  /** The earlier pins, newest first: their sequences, and those messages that could be had. */
  topMsgSeq: number[]
  topMessageList: ChatListMessage[]
  /** How many the server has. */
  total: number
  historyStatus: 'idle' | 'loading' | 'failed'
  /** By room, the pin above it that the user has closed. */
  closedBars: Record<number, number>
}

const initialState: TopMessage = {
  topPanelStatus: 0,
  hasCurrentFailed: false,
  topMsgSeq: [],
  topMessageList: [],
  total: 0,
  historyStatus: 'idle',
  closedBars: {},
}

function forget(state: TopMessage, msgSeq: number) {
  if (!state.topMsgSeq.includes(msgSeq)) return
  state.topMsgSeq = state.topMsgSeq.filter((held) => held !== msgSeq)
  state.topMessageList = state.topMessageList.filter(({ sequence }) => sequence !== msgSeq)
  state.total -= 1
}

function renew(state: TopMessage, message: ChatListMessage) {
  const isSame = (held?: ChatListMessage) => held?.sequence === message.sequence
  if (isSame(state.currentTopMsgData)) state.currentTopMsgData = message
  state.topMessageList = state.topMessageList.map((held) => (isSame(held) ? message : held))
}

/** The pinned messages of the open room. */
export const topMessageSlice = createSlice({
  name: 'TopMessage',
  initialState,
  reducers: {
    /** The one before it becomes the first of the earlier ones. */
    updateCurrent(state, { payload }: PayloadAction<TopMessageRecord | undefined>) {
      const { currentTopMsg: last, currentTopMsgData: lastData } = state
      if (last?.msgSeq === payload?.msgSeq) return
      if (last) {
        forget(state, last.msgSeq)
        state.topMsgSeq.unshift(last.msgSeq)
        if (lastData) state.topMessageList.unshift(lastData)
        state.total += 1
      }
      if (payload) forget(state, payload.msgSeq)
      state.currentTopMsg = payload
      state.currentTopMsgData = undefined
    },
    /** The message as a list, or nothing where it can't be had now: then the last one stays. */
    updateCurrentData(state, { payload }: PayloadAction<ChatListMessage[] | undefined>) {
      state.hasCurrentFailed = payload === undefined
      if (payload) state.currentTopMsgData = payload[0]
    },
    /** Pins that came or went since the last page have moved this one. */
    addHistoryPage(
      state,
      {
        payload,
      }: PayloadAction<{ topMsgSeq: number[]; messages: ChatListMessage[]; total: number }>,
    ) {
      const isNew = (sequence: number) => !state.topMsgSeq.includes(sequence)
      state.topMessageList.push(...payload.messages.filter(({ sequence }) => isNew(sequence)))
      state.topMsgSeq.push(...payload.topMsgSeq.filter(isNew))
      state.total = payload.total
      state.historyStatus = 'idle'
    },
    setHistoryStatus(state, { payload }: PayloadAction<TopMessage['historyStatus']>) {
      state.historyStatus = payload
    },
    /**
     * Lists a message before the other earlier ones, unless it is among them.
     * @offered
     */
    addSeq(state, { payload }: PayloadAction<ChatListMessage>) {
      if (state.topMsgSeq.includes(payload.sequence)) {
        renew(state, payload)
        return
      }
      state.topMsgSeq.unshift(payload.sequence)
      state.topMessageList.unshift(payload)
      state.total += 1
    },
    delSeq: (state, { payload }: PayloadAction<number>) => forget(state, payload),
    /** For a message that was changed after it was pinned. */
    renewMessage: (state, { payload }: PayloadAction<ChatListMessage>) => renew(state, payload),
    toggleTopPanelStatus(state) {
      state.topPanelStatus = state.topPanelStatus === 0 ? 1 : 0
    },
    closeBar(state, { payload: room }: PayloadAction<number>) {
      if (state.currentTopMsg) state.closedBars[room] = state.currentTopMsg.msgSeq
    },
    reopenBar(state, { payload }: PayloadAction<{ room: number; msgSeq: number }>) {
      if (state.closedBars[payload.room] === payload.msgSeq) delete state.closedBars[payload.room]
    },
    resetHistory(state) {
      Object.assign(state, { topMsgSeq: [], topMessageList: [], total: 0 })
    },
    /** Which bars are closed outlives a visit. */
    reset: ({ closedBars }) => ({ ...initialState, closedBars }),
  },
})

export const useTopData = () => useAppSelector(({ topMessage }) => topMessage)
