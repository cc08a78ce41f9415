import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { mergeState } from '../store/merge-state'

export interface ListedMember {
  hashUid: string
  [field: string]: unknown
}

/** An identity group as a section of the list. */
interface MemberSection {
  groupId: number | string
  name?: string
  color?: string
  isShowTagName?: boolean
  tagName?: string
  channelNickname?: string
}

/** Holds what a search found. */
const SEARCH_GROUP = 0

interface MemberList {
  loading: boolean
  /** 0 nothing pending, 1 more to load, 2 all loaded. */
  loadingMoreStatus: number
  groupList: MemberSection[]
  /** Members by group id. */
  dataSource: Record<number | string, ListedMember[]>
  currentChannelType: number
  activeKey: string
  searchParams: { scrollCount?: number; scrollId?: string } | null
}

const initialState: MemberList = {
  loading: false,
  loadingMoreStatus: 0,
  groupList: [],
  dataSource: {},
  currentChannelType: 0,
  activeKey: '',
  searchParams: null,
}

/** The members of the open sub-channel. */
export const memberListSlice = createSlice({
  name: 'memberListSlice',
  initialState,
  reducers: {
    update: (state, { payload }: PayloadAction<Partial<MemberList>>) => mergeState(state, payload),
    updateSingle(state, { payload }: PayloadAction<{ key: keyof MemberList; data: unknown }>) {
      Object.assign(state, { [payload.key]: payload.data })
    },
    addDataToSubGroup(
      state,
      { payload }: PayloadAction<{ groupId: number | string; data: ListedMember }>,
    ) {
      const { groupId, data } = payload
      state.dataSource[groupId] ??= []
      const members = state.dataSource[groupId]
      if (!members.some(({ hashUid }) => hashUid === data.hashUid)) members.push(data)
    },
    delDataFromSubGroup(
      state,
      { payload }: PayloadAction<{ groupId: number | string; hashUid: string }>,
    ) {
      const members = state.dataSource[payload.groupId] ?? []
      const index = members.findIndex(({ hashUid }) => hashUid === payload.hashUid)
      if (index >= 0) members.splice(index, 1)
    },
    addDataToSearchList(state, { payload }: PayloadAction<{ data: ListedMember[] }>) {
      const found = [...(state.dataSource[SEARCH_GROUP] ?? []), ...payload.data]
      state.dataSource = { [SEARCH_GROUP]: found }
    },
  },
})
