import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { mergeState } from '../store/merge-state'

const FINISHED = 1

interface ToDo {
  todoId: number
  visible: boolean
  doneUserTotal: number
  /** Who has done it, page by page. */
  doneUserList: unknown[]
  detail: { status?: number; [field: string]: unknown } | null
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
