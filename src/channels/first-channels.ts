import { createEntityAdapter, createSlice, type PayloadAction, type Update } from '@reduxjs/toolkit'
import type { RootState } from '../start/create-store'

export interface FirstChannelInfo {
  id: number
  name?: string
  /** Keys of the channel's groups in display order. */
  secondChannelGroupIds?: string[]
  channelKey?: string
  /** See `ChannelType`. */
  type?: number
  headUrl?: string
  bannerUrl?: string
  ownerUid?: number | string
  /** Whether the channel shows how many members are online. */
  onlineCountSwitch?: number
  onlineFansNum?: number
  totalFansNum?: number
  /** The room where banned members may write. */
  blackSubChannelId?: number | string
  heat?: { value?: number | string; description?: string }
  /** The live room that the channel belongs to. */
  roomInfo?: { roomName?: string; nickName?: string; roomShowSubType?: number; showStatus?: number }
  defaultSecondChannelId?: number | string
  defaultSecondChannelName?: string
  /** 2 for one that a user has founded. */
  createSource?: number
  /** 1 while it waits to be dissolved, 2 afterwards. */
  channelCloseStatus?: number
  /** When it will be, in seconds since 1970. */
  channelDelayCloseTime?: number
  /** How others join, and who waits for it. */
  channelEnterType?: number
  showNewUserVerify?: number | boolean
  newUserApplyNum?: number
  newUserApplyLatestTime?: number
}

const firstChannels = createEntityAdapter({ selectId: ({ id }: FirstChannelInfo) => Number(id) })

export const firstChannelsSlice = createSlice({
  name: 'firstChannels',
  initialState: firstChannels.getInitialState(),
  reducers: {
    /** @offered */
    resetAllFirstChannels: firstChannels.setAll,
    /** @offered */
    updateFirstChannels: firstChannels.upsertMany,
    upsertFirstChannels: firstChannels.upsertMany,
    /** @offered */
    removeFirstChannel(state, { payload }: PayloadAction<number | string>) {
      firstChannels.removeOne(state, Number(payload))
    },
    updateFirstChannelInfo(state, { payload }: PayloadAction<Update<FirstChannelInfo, number>>) {
      firstChannels.updateOne(state, payload)
    },
    upsertFirstChannelInfo: firstChannels.upsertOne,
  },
})

export const { selectById: selectFirstChannelById } = firstChannels.getSelectors(
  (state: RootState) => state.channel.firstChannels,
)

export const selectCurrentFirstChannel = (state: RootState) =>
  selectFirstChannelById(state, state.common.channel.firstChannelId)
