import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { isMove } from '../channels/visit/visited-channel'
import { mergeState } from '../store/merge-state'

export type BannerButton = 'leftTurn' | 'rightTurn' | 'download' | 'close'

export interface PreviewPicture {
  /** The message's id. */
  key: string
  /** What it is called when it is saved. */
  name?: string
  /** Empty for one that has been revoked. */
  src: string
  /** Shown in place of a picture that is too large to be drawn. */
  reducedSrc?: string
}

export interface ImagePreview {
  visible: boolean
  photoIndex: number
  dataSource: PreviewPicture[]
  /** Buttons at the right of the banner, in their order. */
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
  // Its pictures are those of the room that is left.
  extraReducers: (builder) => {
    builder.addMatcher(isMove, () => initialState)
  },
})
