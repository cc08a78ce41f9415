import { createEntityAdapter, createSlice } from '@reduxjs/toolkit'
import type { RootState } from '../start/create-store'
import type { ImGroup } from './im-records'

const groups = createEntityAdapter({ selectId: ({ groupID }: ImGroup) => String(groupID) })

export const myGroupSlice = createSlice({
  name: 'myGroup',
  initialState: groups.getInitialState(),
  reducers: { initAllGroupList: groups.setAll },
})

export const { selectAll: selectAllMyGroups } = groups.getSelectors(
  (state: RootState) => state.user.myGroup,
)
