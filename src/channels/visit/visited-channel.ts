import { createSlice, isAnyOf, type PayloadAction } from '@reduxjs/toolkit'
import { INVALID_CHANNEL_ID } from '#common/channel-ids'
import { ChannelErrorType } from '#common/channel-kinds'
import { URL_SOURCE } from '#common/url-source'

/** What the client shows of a user it has met. */
export interface UserProp {
  hashUid: string
  uid?: string | number
  nick?: string
  avatar?: string
  /** Nickname inside the channel. */
  channelNickname?: string
  categoryName?: string
  /** Seconds on the server's clock; larger means newer. */
  time?: number
}

interface VisitedChannel {
  firstChannelId: number
  /** INVALID_CHANNEL_ID while only the first-level channel is open. */
  secondChannelId: number
  /** Whether the entry into the sub-channel has completed. */
  isEntered: boolean
  detailChannelError: number
  cacheUserProp: Record<string, UserProp>
  fromSource: number
}

const initialState: VisitedChannel = {
  firstChannelId: INVALID_CHANNEL_ID,
  secondChannelId: INVALID_CHANNEL_ID,
  isEntered: false,
  detailChannelError: ChannelErrorType.normal,
  cacheUserProp: {},
  fromSource: URL_SOURCE.未知,
}

interface ChannelIds {
  firstChannelId?: number
  secondChannelId?: number
}

function visit(state: VisitedChannel, { firstChannelId, secondChannelId }: ChannelIds) {
  const earlier = state.firstChannelId
  state.firstChannelId = firstChannelId ?? INVALID_CHANNEL_ID
  if (state.firstChannelId !== earlier) state.detailChannelError = ChannelErrorType.normal
  state.secondChannelId = secondChannelId ?? INVALID_CHANNEL_ID
}

export const channelSlice = createSlice({
  name: 'channel',
  initialState,
  reducers: {
    /** @offered */
    updateChannelParams(state, { payload }: PayloadAction<Partial<VisitedChannel>>) {
      Object.assign(state, payload)
    },
    willEnterChannel(state, { payload }: PayloadAction<ChannelIds & { fromSource?: number }>) {
      visit(state, payload)
      state.fromSource = payload.fromSource ?? URL_SOURCE.PC客户端顶部标题栏
      state.isEntered = false
    },
    clearVisiteChannelInfo(state) {
      visit(state, {})
      state.isEntered = false
    },
    hasEnterChannel(state, { payload }: PayloadAction<ChannelIds>) {
      visit(state, payload)
      state.isEntered = true
    },
    updateErrorState(state, { payload }: PayloadAction<{ error: number }>) {
      state.detailChannelError = payload.error
    },
    /** A list comes from a bulk load and never replaces newer data; a single record always holds. */
    updateUserProp(state, { payload }: PayloadAction<UserProp | UserProp[] | undefined>) {
      if (!payload) return
      const cache = state.cacheUserProp
      for (const user of [payload].flat()) {
        const cached = cache[user.hashUid]
        if (!cached) cache[user.hashUid] = user
        else if (!Array.isArray(payload) || (user.time ?? 0) > (cached.time ?? 0)) {
          Object.assign(cached, user)
        }
      }
    },
    /** @offered */
    setIsEnterChannel(state, { payload }: PayloadAction<boolean>) {
      state.isEntered = payload
    },
    clearUserProps(state) {
      state.cacheUserProp = {}
    },
    onlyUpdateFromSource(state, { payload }: PayloadAction<number>) {
      state.fromSource = payload
    },
  },
})

/** The user goes to another place, or to the same once more. */
export const isMove = isAnyOf(
  channelSlice.actions.willEnterChannel,
  channelSlice.actions.clearVisiteChannelInfo,
)
