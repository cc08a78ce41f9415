import { createEntityAdapter, createSlice, type PayloadAction } from '@reduxjs/toolkit'
import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'
import { onlyNews } from '../../store/says'

type Id = number | string

/** What the user hasn't read in one sub-channel. */
export interface SubChannelMsg {
  id: Id
  unreadCount?: number
  /** All mentions, and those of the user alone. */
  atUnreadCount?: number
  atUserUnreadCount?: number
  groupAtInfoList?: unknown[]
  /** Sequence number of the next message. */
  nextMessageSeq?: number
  lastMessage?: { sequence?: number; lastSequence?: number }
}

const toId = ({ id }: SubChannelMsg) => Number(id)

const messages = createEntityAdapter<SubChannelMsg, Id>({ selectId: toId })

export const mySubChannelMsgsSlice = createSlice({
  name: 'mySubChannelMsgs',
  initialState: messages.getInitialState(),
  reducers: {
    upsertManySubChannelMsgs(
      state,
      { payload }: PayloadAction<SubChannelMsg[] | Record<Id, SubChannelMsg>>,
    ) {
      messages.upsertMany(state, onlyNews(state.entities, payload, toId))
    },
    clearMySubChannelAllAtInfo(state, { payload: ids }: PayloadAction<Id[]>) {
      const changes = {
        groupAtInfoList: [],
        unreadCount: 0,
        atUnreadCount: 0,
        atUserUnreadCount: 0,
        nextMessageSeq: 0,
      }
      messages.updateMany(
        state,
        ids.map((id) => ({ id, changes })),
      )
    },
  },
})

const { selectById } = messages.getSelectors((state: RootState) => state.user.mySubChannelMsgs)

/** @offered */
export const useSubChannelMsgByID = (id: Id) => useAppSelector((state) => selectById(state, id))
