import { createSlice, original, type PayloadAction } from '@reduxjs/toolkit'
import { differenceBy, uniqBy } from 'es-toolkit'
import { mergeState } from '../store/merge-state'

export interface ListedMember {
  hashUid: string
  uid?: number | string
  nickname?: string
  /** Nickname inside the channel. */
  channelNickname?: string
  headUrl?: string
  onlineStatus?: number
  /** Of a search: which names it found (0 the nickname, 1 the one in the channel) and what to mark. */
  matchedQueries?: number[]
  highlightWords?: string[]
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

const hashUidOf = ({ hashUid }: ListedMember) => hashUid

/** The members of the open sub-channel. */
export const memberListSlice = createSlice({
  name: 'memberListSlice',
  initialState,
  reducers: {
    update: (state, { payload }: PayloadAction<Partial<MemberList>>) => mergeState(state, payload),
    /** @offered */
    updateSingle(state, { payload }: PayloadAction<{ key: keyof MemberList; data: unknown }>) {
      Object.assign(state, { [payload.key]: payload.data })
    },
    addDataToSubGroup(
      state,
      {
        payload: { groupId, data },
      }: PayloadAction<{ groupId: number | string; data: ListedMember | ListedMember[] }>,
    ) {
      // Large groups are walked through as they are, which drafts would make slow.
      const held = original(state)?.dataSource[groupId]
      const added = differenceBy(uniqBy([data].flat(), hashUidOf), held ?? [], hashUidOf)
      if (added.length > 0 || !held) state.dataSource[groupId] = [...(held ?? []), ...added]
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
