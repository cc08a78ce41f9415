import { createEntityAdapter, createSlice, type PayloadAction } from '@reduxjs/toolkit'
import type { RootState } from '../start/create-store'
import { useAppSelector } from '../store/app-hooks'
import { createSliceHook } from '../store/slice-hook'
import { type DiscoverChannel, type DiscoverFailure, NETWORK_FAILURE } from './discover-service'
import { loadMoreDiscoverChannels, startsAnew } from './load-discover-channels'

const channels = createEntityAdapter({
  selectId: ({ firstChannelId }: DiscoverChannel) => Number(firstChannelId),
})

interface Discover {
  loading: boolean
  hasMore: boolean
  /** The page to load next. */
  currentPage: number
  /** Empty for the recommended channels. */
  searchWords: string
  discoverChannels: ReturnType<typeof channels.getInitialState>
  /** Only this request's result will be taken. */
  currentRequestId?: string
  /** Why the page to load next isn't there. What was loaded before stays. */
  failure?: DiscoverFailure
}

const initialState: Discover = {
  loading: false,
  hasMore: true,
  currentPage: 1,
  searchWords: '',
  discoverChannels: channels.getInitialState(),
}

function finish(state: Discover) {
  state.loading = false
  delete state.currentRequestId
}

/** A request that still runs is forgotten. */
function restart(state: Discover, searchWords = '') {
  Object.assign(state, { searchWords, hasMore: true, currentPage: 1 })
  delete state.failure
  finish(state)
}

const ofChannelType = (records: DiscoverChannel[]) => records.filter(({ type }) => type === 2)

/** The list of the discovery page, as far as it is loaded. */
export const discoverSlice = createSlice({
  name: 'discover',
  initialState,
  reducers: {
    /** @offered */
    resetAll(state, { payload }: PayloadAction<DiscoverChannel[]>) {
      channels.setAll(state.discoverChannels, ofChannelType(payload))
    },
    /** @offered */
    appendMany(state, { payload }: PayloadAction<DiscoverChannel[]>) {
      channels.upsertMany(state.discoverChannels, ofChannelType(payload))
    },
    /** @offered */
    initForLoad: (state) => restart(state),
    /** @offered */
    initForSearch: (state, { payload }: PayloadAction<string | undefined>) =>
      restart(state, payload),
    /** @offered */
    toggleLoading(state, { payload = false }: PayloadAction<boolean | undefined>) {
      state.loading = payload
    },
    /** @offered */
    resetLoadState(state) {
      restart(state, state.searchWords)
      channels.removeAll(state.discoverChannels)
    },
  },
  extraReducers: (builder) =>
    builder
      .addCase(loadMoreDiscoverChannels.pending, (state, { meta }) => {
        if (startsAnew(meta.arg)) restart(state, meta.arg?.searchWords)
        state.loading = true
        state.currentRequestId = meta.requestId
      })
      .addCase(loadMoreDiscoverChannels.fulfilled, (state, { meta, payload }) => {
        if (state.currentRequestId !== meta.requestId) return
        finish(state)
        const { currentPage, failure, hasMore, nextPage, records } = payload
        state.failure = failure
        if (failure) return
        if (currentPage === 1) channels.setAll(state.discoverChannels, records)
        else channels.upsertMany(state.discoverChannels, records)
        Object.assign(state, { hasMore, currentPage: nextPage })
      })
      .addCase(loadMoreDiscoverChannels.rejected, (state, { meta }) => {
        if (state.currentRequestId !== meta.requestId) return
        finish(state)
        state.failure = NETWORK_FAILURE
      }),
})

const selectDiscover = (state: RootState) => state.discover
const { selectIds, selectById } = channels.getSelectors(
  (state: RootState) => selectDiscover(state).discoverChannels,
)

export const useDiscoverStore = createSliceHook(selectDiscover)
export const useDiscoverChannelIds = () => useAppSelector(selectIds)
export const useDiscoverChannelDetailById = (id: number) =>
  useAppSelector((state) => selectById(state, id))
