import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { mergeState } from '../../store/merge-state'

interface Forbid {
  /** Whether the member is banned from speaking now. */
  forbidVoiceStatus: boolean
  forbidVoiceDialogVisible: boolean
  forbidVoiceName?: string
  forbidVoiceHashUid?: string
  /** Where he was banned or will be: the dialog outlives a change of channel. */
  forbidVoiceFirstChannelId?: number | string
}

const initialState: Forbid = { forbidVoiceStatus: false, forbidVoiceDialogVisible: false }

/** The dialog that bans one member from speaking. */
export const forbidSlice = createSlice({
  name: 'forbid',
  initialState,
  reducers: {
    updateAllForbid: (state, { payload }: PayloadAction<Partial<Forbid>>) =>
      mergeState(state, payload),
    /** @offered */
    updateSingleForbid(state, { payload }: PayloadAction<Partial<Forbid>>) {
      Object.assign(state, payload)
    },
  },
})
