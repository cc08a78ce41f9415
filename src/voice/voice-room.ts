import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { mergeState } from '../store/merge-state'

export interface VoiceMember {
  uid: number | string
  hashid?: string
  nickname?: string
  avatar?: string
  /** Nickname inside the channel. */
  channelNickname?: string
  identityGroupType?: number
  /** Colour of the role's label. */
  themeColor?: string
  /** 1 while the microphone is open. */
  voiceStatus?: number
  /** 1 while the speaker is off. */
  isMute?: number
  /** Whether the member is on the stage. */
  isOnWheat?: number | boolean
  /** Milliseconds since 1970; 0 for a member who hasn't spoken yet. */
  lastUnMuteTime?: number
}

type MembersById = Record<string, VoiceMember>

interface VoiceRoom {
  isRequesting: boolean
  /** Counts changes of the list. */
  userListHash: number
  /** Data of the voice sub-channel, for example whether it is banned. */
  channelInfo: Record<string, unknown>
  /** Ids of the room's users in order, and their records. */
  userList: (number | string)[]
  userStructList: VoiceMember[]
  userInfo: MembersById
  lastVoiceChannelId: number
  lastVoiceFirstChannelId: number
  /** From when on the room's chat is loaded; milliseconds since 1970, as the next. */
  lastVoiceEnterTime: number
  lastVoiceRenderViewTime: number
}

const pageStart = Date.now()

const initialState: VoiceRoom = {
  isRequesting: false,
  userListHash: 0,
  channelInfo: {},
  userList: [],
  userStructList: [],
  userInfo: {},
  lastVoiceChannelId: 0,
  lastVoiceFirstChannelId: 0,
  lastVoiceEnterTime: pageStart,
  lastVoiceRenderViewTime: pageStart,
}

const withNow = () => ({ payload: Date.now() })

function startAnew(state: VoiceRoom, now: number): VoiceRoom {
  const { lastVoiceChannelId, lastVoiceFirstChannelId = 0, userInfo = {} } = state
  const { lastVoiceEnterTime } = state
  const kept = { lastVoiceChannelId, lastVoiceFirstChannelId, lastVoiceEnterTime, userInfo }
  return { ...initialState, ...kept, lastVoiceRenderViewTime: now }
}

/** Who is in the voice room that is shown. */
export const voiceContentSlice = createSlice({
  name: 'voiceContentSlice',
  initialState,
  reducers: {
    updateUserListHash(state) {
      state.userListHash += 1
    },
    setLastVoiceChannelId(
      state,
      {
        payload,
      }: PayloadAction<{
        firstChannelId: number
        secondChannelId: number
        lastVoiceEnterTime: number
      }>,
    ) {
      state.lastVoiceFirstChannelId = payload.firstChannelId
      state.lastVoiceChannelId = payload.secondChannelId
      state.lastVoiceEnterTime = payload.lastVoiceEnterTime
    },
    updateLastVoiceRenderTime(
      state,
      { payload }: PayloadAction<Pick<VoiceRoom, 'lastVoiceRenderViewTime'>>,
    ) {
      state.lastVoiceRenderViewTime = payload.lastVoiceRenderViewTime
    },
    updateLastVoiceEnterTime(
      state,
      { payload }: PayloadAction<Pick<VoiceRoom, 'lastVoiceEnterTime'>>,
    ) {
      state.lastVoiceEnterTime = payload.lastVoiceEnterTime
    },
    updateVoiceData: (state, { payload }: PayloadAction<Partial<VoiceRoom>>) =>
      mergeState(state, payload),
    updateChallenInfo(state, { payload }: PayloadAction<Record<string, unknown> | undefined>) {
      mergeState(state.channelInfo, payload ?? {})
    },
    updateUserInfo(state, { payload }: PayloadAction<MembersById>) {
      mergeState(state.userInfo, payload)
    },
    updateVoiceList(state, { payload = [] }: PayloadAction<VoiceRoom['userList'] | undefined>) {
      state.userList = mergeState(state.userList, payload, true)
    },
    updateStructVoiceList(
      state,
      { payload = [] }: PayloadAction<VoiceRoom['userStructList'] | undefined>,
    ) {
      state.userStructList = mergeState(state.userStructList, payload, true)
    },
    initVoiceData: {
      prepare: withNow,
      reducer: (state, { payload: now }: PayloadAction<number>): VoiceRoom => ({
        ...startAnew(state, now),
        lastVoiceEnterTime: now,
      }),
    },
    initVoiceDataWithOutTime: {
      prepare: withNow,
      reducer: (state, { payload: now }: PayloadAction<number>) => startAnew(state, now),
    },
    safeUpdateManyUserInfo(
      state,
      { payload }: PayloadAction<{ changes: Record<string, Partial<VoiceMember>> }>,
    ) {
      for (const [uid, changes] of Object.entries(payload.changes)) {
        const member = state.userInfo[uid]
        if (member) mergeState(member, changes)
      }
    },
    messageNotificationSynchronization(state, { payload }: PayloadAction<MembersById>) {
      for (const member of Object.values(payload)) {
        const held = state.userInfo[Number(member.uid)]
        if (held) mergeState(held, member)
      }
    },
  },
})
