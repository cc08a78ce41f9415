import { createAsyncThunk } from '@reduxjs/toolkit'
import { getSingleInstance } from '../services/service-look-up'
import type { RootState } from '../start/create-store'
import { DiscoverService } from './discover-service'

interface LoadMore {
  /** Starts the list anew, as a search where there are words. */
  isInit?: boolean
  searchWords?: string
}

export const startsAnew = ({ isInit, searchWords }: LoadMore = {}) => Boolean(isInit || searchWords)

export const loadMoreDiscoverChannels = createAsyncThunk(
  'discover/loadMore',
  async (_options: LoadMore | undefined, { getState }) => {
    const { currentPage, searchWords } = (getState() as RootState).discover
    const service = getSingleInstance(DiscoverService)
    const page = searchWords
      ? await service.searchDiscoverList(currentPage, searchWords)
      : await service.loadDiscoverList(currentPage)
    return { ...page, currentPage, nextPage: currentPage + 1 }
  },
  {
    condition(options, { getState }) {
      const { hasMore, loading } = (getState() as RootState).discover
      return startsAnew(options) || (hasMore && !loading)
    },
  },
)
