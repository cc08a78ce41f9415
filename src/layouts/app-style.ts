import { createSlice, type PayloadAction } from '@reduxjs/toolkit'

interface AppStyle {
  colorScheme?: string
}

const initialState: AppStyle = {}

export const appStyleSlice = createSlice({
  name: 'appStyle',
  initialState,
  reducers: {
    /** @offered */
    updateColorScheme(state, { payload }: PayloadAction<string>) {
      state.colorScheme = payload
    },
  },
})
