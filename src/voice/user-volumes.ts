import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { useAppDispatch, useAppSelector } from '../store/app-hooks'
import { mergeState } from '../store/merge-state'

const FULL = 100

/** How loud the user hears others in voice rooms, by user id, from 0 to 100, which it is without an entry. */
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

export function useUserVolume(uid: number | string = ''): [number, (volume: number) => void] {
  const dispatch = useAppDispatch()
  const volume = useAppSelector(({ userVolumes }) => userVolumes[uid] ?? FULL)
  return [volume, (next) => dispatch(userVolumeSlice.actions.setUserVolume({ [uid]: next }))]
}
