import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import type { CSSProperties } from 'react'

interface FramedPage {
  visible: boolean
  url: string
  /** Size and place of the frame's box. */
  wrapperStyle: CSSProperties | null
}

const initialState: FramedPage = { visible: false, url: '', wrapperStyle: null }

/** The one web page that the client shows in a frame over its content. */
export const commonIframeWrapperData = createSlice({
  name: 'commonIframeWrapperData',
  initialState,
  reducers: {
    showIframe(state, { payload }: PayloadAction<{ url: string }>) {
      state.visible = true
      state.url = payload.url
    },
    closeIframe(state) {
      state.visible = false
      state.url = ''
    },
    updateStyle(state, { payload }: PayloadAction<CSSProperties | null>) {
      state.wrapperStyle = payload
    },
  },
})
