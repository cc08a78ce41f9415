import { createEntityAdapter, createSlice } from '@reduxjs/toolkit'
import type { RootState } from '../start/create-store'

/** A channel's group as the messaging service knows it. */
interface GroupRecord {
  groupID: string
  [field: string]: unknown
}

const groups = createEntityAdapter({ selectId: ({ groupID }: GroupRecord) => String(groupID) })

export const myGroupSlice = createSlice({
  name: 'myGroup',
  initialState: groups.getInitialState(),
  reducers: { initAllGroupList: groups.setAll },
})

export const { selectAll: selectAllMyGroups } = groups.getSelectors(
  (state: RootState) => state.user.myGroup,
)
