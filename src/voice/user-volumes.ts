import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { mergeState } from '../store/merge-state'

const FULL = 100

/** How loud the user hears others in voice rooms, by user id; without an entry as the engine says. */
export const userVolumeSlice = createSlice({
  name: 'useUserVolumeSlice',
  initialState: {} as Record<string, number>,
  reducers: {
    setUserVolume: (state, { payload }: PayloadAction<Record<string, number>>) =>
      mergeState(state, payload),
    resetUserVolume(state) {
      for (const uid of Object.keys(state)) state[uid] = FULL
    },
  },
})

/** @planned */
export const userVolumeSliceAction = userVolumeSlice.actions
