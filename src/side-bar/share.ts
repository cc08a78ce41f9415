import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { isMove } from '../channels/visit/visited-channel'
import { createSliceHook } from '../store/slice-hook'

/** What a link leads to: a first-level channel, or a room in it. */
export interface ShareParameters {
  fid?: number
  sid?: number
  groupId?: number
  channelType?: number
}

interface Share extends ShareParameters {
  visible: boolean
}

const initialState: Share = { visible: false }

export const shareSlice = createSlice({
  name: 'share',
  initialState,
  reducers: {
    showShareDialog: (_state, { payload }: PayloadAction<ShareParameters>): Share => ({
      visible: true,
      ...payload,
    }),
    closeShareDialog: (): Share => ({ visible: false }),
  },
  extraReducers: (builder) => {
    builder.addMatcher(isMove, (state, { payload }) =>
      payload?.firstChannelId === state.fid ? state : initialState,
    )
  },
})

export const useShareStore = createSliceHook((state) => state.user.share)
