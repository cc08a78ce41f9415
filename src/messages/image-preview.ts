import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { mergeState } from '../store/merge-state'

type BannerButton = 'leftTurn' | 'rightTurn' | 'download' | 'close'

interface ImagePreview {
  visible: boolean
  photoIndex: number
  dataSource: Record<string, unknown>[]
  /** Buttons at the right of the banner, where not the usual ones. */
  customBannerRight: false | BannerButton[]
}

const initialState: ImagePreview = {
  visible: false,
  photoIndex: 0,
  dataSource: [],
  customBannerRight: false,
}

/** The full-screen image viewer. */
export const imagePreviewSlice = createSlice({
  name: 'imagePreviewSlice',
  initialState,
  reducers: {
    update: (state, { payload }: PayloadAction<Partial<ImagePreview>>) =>
      mergeState(state, payload),
  },
})
