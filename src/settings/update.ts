import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { createSliceHook } from '../store/slice-hook'

/** A new version is available, being downloaded, or waits for the restart. */
type UpdateStatus = 'idle' | 'pending' | 'ready'

interface Update {
  update_status?: UpdateStatus
  /** In percent. */
  downloadProgress?: number
  willUpdateVersion: string
}

const initialState: Update = { willUpdateVersion: '' }

export const updateSlice = createSlice({
  name: 'update',
  initialState,
  reducers: {
    updateChange(
      state,
      { payload }: PayloadAction<{ version?: string | number; update_status?: UpdateStatus }>,
    ) {
      state.update_status = payload.update_status
      state.willUpdateVersion = String(payload.version ?? '')
    },
    updateStatusChange(
      state,
      { payload }: PayloadAction<{ update_status?: UpdateStatus; percent?: number }>,
    ) {
      state.update_status = payload.update_status
      state.downloadProgress = payload.percent || undefined
    },
  },
})

export const useUpdateStore = createSliceHook((state) => state.user.update)
