import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { mergeState } from '../store/merge-state'

interface PipRightOperates {
  switchs: unknown[]
  /** The latest notice of a game team-up in the sub-channel. */
  driveBlacks: { msgType?: number; data?: unknown }
  extraData: Record<string, unknown>
}

const initialState: PipRightOperates = { switchs: [], driveBlacks: {}, extraData: {} }

/** Activity entries beside the chat's input. */
export const pipRightOperatesSlice = createSlice({
  name: 'PipRightOperates',
  initialState,
  reducers: {
    updatePipRightSwitchs(state, { payload }: PayloadAction<unknown[]>) {
      state.switchs = mergeState(state.switchs, payload, true)
    },
    updateDriveBlacks(state, { payload }: PayloadAction<PipRightOperates['driveBlacks']>) {
      state.driveBlacks = mergeState(state.driveBlacks, payload, true)
    },
    updateExtraData(state, { payload }: PayloadAction<Record<string, unknown>>) {
      state.extraData = mergeState(state.extraData, payload)
    },
  },
})

/** @planned */
export const PipRightOperatesAction = pipRightOperatesSlice.actions
