/*
 * Keeps the page's colour scheme in one optional field, undefined until the first update sets it.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit'

interface AppStyle {
  colorScheme?: string
}

export const appStyleSlice = createSlice({
  name: 'appStyle',
  initialState: {} as AppStyle,
  reducers: {
    updateColorScheme(state, { payload }: PayloadAction<string>) {
      state.colorScheme = payload
    },
  },
})
