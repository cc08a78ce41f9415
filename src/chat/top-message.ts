import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import type { ImMessage } from '../im/im-records'
import { useAppSelector } from '../store/app-hooks'
import { mergeState } from '../store/merge-state'

/** A pin as the web API lists it. */
export interface TopMessageRecord {
  msgSeq: number
}

interface TopMessage {
  /** 1 while the panel also shows the earlier pins. */
  topPanelStatus: number
  currentTopMsg?: TopMessageRecord
  currentTopMsgData?: ImMessage
  /** The earlier pins, newest first: records, sequence numbers, messages. */
  topReqMsg: TopMessageRecord[]
  topMsgSeq: number[]
  topMessageList: ImMessage[]
  page: number
  total: number
  pageTotal: number
}

const initialState: TopMessage = {
  topPanelStatus: 0,
  topReqMsg: [],
  topMsgSeq: [],
  topMessageList: [],
  page: 1,
  total: 0,
  pageTotal: 1,
}

function removeFirst<Item>(items: Item[], isMeant: (item: Item) => boolean) {
  const index = items.findIndex(isMeant)
  if (index >= 0) items.splice(index, 1)
}

/** The pinned message of the open sub-channel. */
export const topMessageSlice = createSlice({
  name: 'TopMessage',
  initialState,
  reducers: {
    updateCurrent(state, { payload }: PayloadAction<TopMessageRecord | undefined>) {
      state.currentTopMsg = payload
    },
    updateCurrentData(state, { payload }: PayloadAction<ImMessage | undefined>) {
      state.currentTopMsgData = payload
    },
    updateHistoryLogPageInfo(
      state,
      { payload }: PayloadAction<Pick<TopMessage, 'page' | 'total' | 'pageTotal'>>,
    ) {
      const { page, total, pageTotal } = payload
      Object.assign(state, { page, total, pageTotal })
    },
    updateSingle(
      state,
      { payload }: PayloadAction<{ key: keyof TopMessage | ''; value: unknown }>,
    ) {
      if (payload.key) Object.assign(state, { [payload.key]: payload.value })
    },
    updateAll: (state, { payload }: PayloadAction<Partial<TopMessage>>) =>
      mergeState(state, payload),
    toggleTopPanelStatus(state) {
      state.topPanelStatus = state.topPanelStatus === 0 ? 1 : 0
    },
    updateTopMessageReqAndSeq(
      state,
      { payload }: PayloadAction<Pick<TopMessage, 'topMsgSeq' | 'topReqMsg'>>,
    ) {
      state.topMsgSeq.push(...payload.topMsgSeq)
      state.topReqMsg.push(...payload.topReqMsg)
    },
    updateTopMessageList(state, { payload }: PayloadAction<ImMessage[]>) {
      state.topMessageList.push(...payload)
    },
    removeCurrentTopIntoHistory(state) {
      const { currentTopMsg, currentTopMsgData } = state
      if (!currentTopMsg) return
      state.topReqMsg.unshift(currentTopMsg)
      state.topMsgSeq.unshift(currentTopMsg.msgSeq)
      if (currentTopMsgData) state.topMessageList.unshift(currentTopMsgData)
    },
    addSeq(
      state,
      { payload }: PayloadAction<{ messageData: ImMessage; topReqMsg: TopMessageRecord[] }>,
    ) {
      const { messageData, topReqMsg } = payload
      const { sequence } = messageData
      if (sequence && !state.topMsgSeq.some((listed) => Number(listed) === Number(sequence))) {
        state.topMsgSeq.unshift(sequence)
      }
      const held = state.topMessageList.findIndex(({ ID }) => ID === messageData.ID)
      if (held < 0) state.topMessageList.unshift(messageData)
      else state.topMessageList[held] = messageData
      state.topReqMsg = topReqMsg
    },
    delSeq(
      state,
      { payload }: PayloadAction<{ seq: number | string; topReqMsg: TopMessageRecord[] }>,
    ) {
      const seq = Number(payload.seq)
      state.topReqMsg = payload.topReqMsg
      removeFirst(state.topMsgSeq, (held) => Number(held) === seq)
      removeFirst(state.topMessageList, ({ sequence }) => Number(sequence) === seq)
    },
  },
})

/**
 * With a key that field, or null while it is absent.
 * @planned
 */
export function useTopData(): TopMessage
export function useTopData<Key extends keyof TopMessage>(
  key: Key,
): NonNullable<TopMessage[Key]> | null
export function useTopData(key?: keyof TopMessage) {
  return useAppSelector(({ topMessage }) => (key ? (topMessage[key] ?? null) : topMessage))
}
