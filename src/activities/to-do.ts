import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { mergeState } from '../store/merge-state'

const FINISHED = 1

interface ToDoDetail {
  /** 0 while it is open, 1 after its deadline, 2 and 3 when a manager has ended it. */
  status?: number
  /** The user's own state: 1 not seen yet, 2 seen, 3 done. */
  userStatus?: number
  /** Seconds since 1970, as the next. */
  endTime?: number
  stopTime?: number
  /** Who ended it. */
  stopHashUid?: string
  channelNickname?: string
  stopNickName?: string
  /** The place of its message in the sub-channel. */
  seqId?: number
}

interface ToDo {
  todoId: number
  visible: boolean
  doneUserTotal: number
  /** Who has done it, page by page. */
  doneUserList: unknown[]
  detail: ToDoDetail | null
}

const initialState: ToDo = {
  todoId: 0,
  visible: false,
  doneUserTotal: 0,
  doneUserList: [],
  detail: null,
}

/** The dialog that shows one to-do item. */
export const toDoListSlice = createSlice({
  name: 'toDoList',
  initialState,
  reducers: {
    resetAll: () => initialState,
    updateOne(state, { payload }: PayloadAction<{ key: keyof ToDo; value: unknown }>) {
      Object.assign(state, { [payload.key]: payload.value })
    },
    initModal(state, { payload }: PayloadAction<{ todoId: number }>) {
      state.visible = true
      state.todoId = payload.todoId
    },
    updateDoneUserList(
      state,
      { payload }: PayloadAction<{ doneUserList: unknown[]; sum: number }>,
    ) {
      state.doneUserList.push(...payload.doneUserList)
      state.doneUserTotal = payload.sum
    },
    endCurToDoByLocal(state) {
      state.detail = mergeState(state.detail, { status: FINISHED })
    },
  },
})
