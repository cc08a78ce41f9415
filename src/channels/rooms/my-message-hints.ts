import { createEntityAdapter, createSlice, type PayloadAction } from '@reduxjs/toolkit'
import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'

type Id = number | string

/** Where the chat room of one sub-channel offers to jump to. Sequence numbers are 0 without one. */
export interface MessageHint {
  id: Id
  /** Whether the chat room is open and follows its anchors. */
  listeningHint?: boolean
  /** Whether the anchor of the unread history may be set (again). */
  markForHistorySettled?: boolean
  historyNoReadNum?: number
  historyMessageSeq?: number
  /** The oldest mention of the user that he hasn't seen. */
  atMeMessageSeq?: number
  lotteryMessageSeq?: number
}

interface Unread {
  secondChannelID: Id
  nextMessageSeq?: number
  unreadCount: number
}

const hints = createEntityAdapter<MessageHint, Id>({ selectId: ({ id }) => Number(id) })

export const myMessageHintSlice = createSlice({
  name: 'myMessageHint',
  initialState: hints.getInitialState(),
  reducers: {
    upsertMyMesssageHint: hints.upsertOne,
    /** Holds for one opening of the room: later counters don't move the anchor. */
    setMyHistorySeq(state, { payload }: PayloadAction<Unread>) {
      const { secondChannelID: id, nextMessageSeq = 0, unreadCount } = payload
      const hint = state.entities[id]
      if (unreadCount <= 0 || (hint && !hint.markForHistorySettled)) return
      hints.upsertOne(state, {
        id,
        historyNoReadNum: unreadCount,
        historyMessageSeq: nextMessageSeq - unreadCount,
        markForHistorySettled: false,
      })
    },
    initMyMsgHint(state, { payload: id }: PayloadAction<Id>) {
      hints.upsertOne(state, { id, listeningHint: true, markForHistorySettled: true })
    },
    endMyMsgHint(state, { payload: id }: PayloadAction<Id>) {
      hints.upsertOne(state, { id, listeningHint: false })
    },
    clearAllHintByID(state, { payload: id }: PayloadAction<Id>) {
      hints.upsertOne(state, {
        id,
        markForHistorySettled: true,
        atMeMessageSeq: 0,
        historyNoReadNum: 0,
        historyMessageSeq: 0,
        lotteryMessageSeq: 0,
      })
    },
  },
})

const { selectById } = hints.getSelectors((state: RootState) => state.user.myMessageHint)

export const useMyMessageHintByID = (id: Id) => useAppSelector((state) => selectById(state, id))
