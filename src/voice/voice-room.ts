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
  /** Nobody has answered the last request, which is repeated. */
  isUnanswered: boolean
  /** Data of the voice sub-channel, for example whether it is banned. */
  channelInfo: Record<string, unknown>
  /** Who is on the stage. */
  userList: (number | string)[]
  /** All who were ever met. */
  userInfo: MembersById
  lastVoiceChannelId: number
  /** From when on that room's chat is loaded; milliseconds since 1970. */
  lastVoiceEnterTime: number
}

const initialState: VoiceRoom = {
  isRequesting: false,
  isUnanswered: false,
  channelInfo: {},
  userList: [],
  userInfo: {},
  lastVoiceChannelId: 0,
  lastVoiceEnterTime: Date.now(),
}

/** Who is in the voice room that is shown. */
export const voiceContentSlice = createSlice({
  name: 'voiceContentSlice',
  initialState,
  reducers: {
    setLastVoiceChannelId(
      state,
      { payload }: PayloadAction<{ secondChannelId: number; lastVoiceEnterTime: number }>,
    ) {
      state.lastVoiceChannelId = payload.secondChannelId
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
    /** For another room. The time when the last one was entered stays. */
    initVoiceDataWithOutTime: ({ lastVoiceChannelId, lastVoiceEnterTime, userInfo }) => ({
      ...initialState,
      lastVoiceChannelId,
      lastVoiceEnterTime,
      userInfo,
    }),
    safeUpdateManyUserInfo(
      state,
      { payload }: PayloadAction<{ changes: Record<string, Partial<VoiceMember>> }>,
    ) {
      for (const [uid, changes] of Object.entries(payload.changes)) {
        const member = state.userInfo[uid]
        if (member) mergeState(member, changes)
      }
    },
  },
})
