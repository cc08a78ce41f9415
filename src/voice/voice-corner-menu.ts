import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { VoiceMode } from './voice-settings'

/** How people speak in the voice room that is shown. */
export const voiceCornerMenuSlice = createSlice({
  name: 'voiceCornerMenuSlice',
  initialState: { voiceMode: VoiceMode.free as VoiceMode },
  reducers: {
    setVoiceMode(state, { payload }: PayloadAction<VoiceMode>) {
      state.voiceMode = payload
    },
  },
})
