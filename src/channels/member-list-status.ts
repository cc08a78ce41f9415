import { createSlice, type PayloadAction } from '@reduxjs/toolkit'

export const memberListStatusSlice = createSlice({
  name: 'memberList',
  /** 1 while the member list stands beside the sub-channel. */
  initialState: { memberListStatus: 1 },
  reducers: {
    toggleMemberListStatus(state) {
      state.memberListStatus = state.memberListStatus === 0 ? 1 : 0
    },
    setMemberListStatus(state, { payload }: PayloadAction<number>) {
      state.memberListStatus = payload
    },
  },
})
