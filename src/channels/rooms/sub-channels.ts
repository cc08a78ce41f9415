import { createEntityAdapter, createSlice, type PayloadAction, type Update } from '@reduxjs/toolkit'
import type { SubChannelType } from '#common/channel-kinds'
import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'
import { channelNicknameChanged } from '../../store/page-actions'
import { onlyNews } from '../../store/says'

export interface SecondChannelInfo {
  secondChannelId: number
  secondChannelName?: string
  secondChannelType?: SubChannelType
  /** See `SubChannelBizType`. */
  secondChannelBizType?: number
  /** The channel that owns it: another than the one whose list it stands in where it is linked in. */
  extFirstChannelId?: number | string
  extFirstChannelName?: string
  /** The live room of a sub-channel that stands for one. */
  relateId?: number | string
  notifyStatus?: number
  needPassword?: number
  inside?: number
  showStatus?: number
  onlinePeopleNum?: number
  maxPeopleNum?: number
  topPeopleList?: {
    uid: number | string
    headUrl?: string
    nickname?: string
    channelNickname?: string
    identityGroupType?: number
    voiceStatus?: number
    /** Seconds since 1970; 0 while the microphone is closed. */
    lastVoiceUnMuteTime?: number
    isVoiceMuted?: boolean
  }[]
  todoFlag?: number
  hasSignGift?: number
  abKey?: string
  lotteryStatus?: number
  latestLotterySeqId?: number | string
  /** 1 once the user has read the latest message. */
  readLastMessageChannel2?: number
  /** Id of the chat's topic. */
  secondChannelImTopicId?: string
  manage?: number | boolean
  /** The identity group of its administrators, for those who manage it. */
  subAdminIdentityGroupId?: string
}

/** The channel that a room belongs to: where it is linked in, another than the one that shows it. */
export const ownerOf = (
  room: Pick<SecondChannelInfo, 'extFirstChannelId'> | undefined,
  firstChannelId: number,
): number => Number(room?.extFirstChannelId) || firstChannelId

const toId = ({ secondChannelId }: SecondChannelInfo) => Number(secondChannelId)

const subChannels = createEntityAdapter({ selectId: toId })

export const subChannelSlice = createSlice({
  name: 'subChannel',
  initialState: subChannels.getInitialState(),
  reducers: {
    /** @offered */
    lv2channelReceived: subChannels.setAll,
    /** @offered */
    updateManySubChannels(state, { payload }: PayloadAction<SecondChannelInfo[]>) {
      const news = onlyNews(state.entities, payload, toId)
      subChannels.updateMany(
        state,
        news.map((record) => ({ id: toId(record), changes: record })),
      )
    },
    upsertManySubChannel(state, { payload }: PayloadAction<SecondChannelInfo[]>) {
      subChannels.upsertMany(state, onlyNews(state.entities, payload, toId))
    },
    /** @offered */
    addLv2channel: subChannels.addOne,
    /** @offered */
    updateLv2channel(state, { payload }: PayloadAction<Update<SecondChannelInfo, number>>) {
      subChannels.updateOne(state, payload)
    },
    upsertOneSecondChannelInfo: subChannels.upsertOne,
    lv2channelUpdateReadLastMessage(state, { payload }: PayloadAction<number>) {
      subChannels.upsertOne(state, { secondChannelId: payload, readLastMessageChannel2: 1 })
    },
    removeSecondChannels(state, { payload }: PayloadAction<{ delIDs: (number | string)[] }>) {
      subChannels.removeMany(state, payload.delIDs.map(Number))
    },
  },
  extraReducers: (builder) =>
    builder.addCase(channelNicknameChanged, (state, { payload }) => {
      const { uid, firstChannelId, channelNickname = '' } = payload
      for (const room of Object.values(state.entities)) {
        if (Number(room.extFirstChannelId) !== firstChannelId) continue
        for (const person of room.topPeopleList ?? []) {
          if (Number(person.uid) === Number(uid)) person.channelNickname = channelNickname
        }
      }
    }),
})

const { selectById, selectEntities } = subChannels.getSelectors(
  (state: RootState) => state.channel.subChannel,
)

export const selectSubChannelInfoById = selectById

/**
 * The same under its second name.
 * @offered
 */
export const subChannelSelectById = selectById

export const useSecondChannelInfoByID = (id: number) =>
  useAppSelector((state) => selectById(state, id))

export const useSubChannelEntities = () => useAppSelector(selectEntities)
