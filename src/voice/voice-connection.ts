import {
  createAction,
  createEntityAdapter,
  createSlice,
  type PayloadAction,
  type Update,
} from '@reduxjs/toolkit'
import type { RootState } from '../start/create-store'
import { channelNicknameChanged } from '../store/page-actions'
import { createSliceHook } from '../store/slice-hook'
import { VoiceMode } from './voice-settings'

type Id = number | string

export interface VoiceUserInfo {
  uid: Id
  hashid?: string
  voiceStatus?: number
  isVoiceMuted?: boolean
  isAudioMuted?: boolean
  isSpeaking?: boolean
  headUrl?: string
  nickname?: string
  channelNickname?: string
  identityGroupType?: number
  /** Seconds since 1970. */
  lastVoiceUnMuteTime?: number
}

interface ConnectReport {
  /** Milliseconds that the attempt took. */
  enterLoadTime?: number
  /** "1" for a connection, else "2#" and the reason. */
  result?: string
}

interface AutoConnect {
  fid: number
  sid: number
  showConfirm?: boolean
}

const users = createEntityAdapter<VoiceUserInfo, Id>({ selectId: ({ uid }) => Number(uid) })

interface VoiceConnection {
  voiceMode: VoiceMode
  /** Whether the user holds a microphone seat and may speak. */
  canOnWheat: boolean
  connectStatus: 'idle' | 'connecting' | 'connected'
  /** Quality of the connection as it is shown; the delay in milliseconds. */
  connectInfo: { delay?: number; describe?: string; type?: string }
  canSpeakInPressSpeak: boolean
  showTestMicDialog: boolean
  firstChannelID: number
  secondChannelID: number
  /** The room that the user has asked for, until he is being connected or the attempt has ended. */
  wantedID?: number | undefined
  connectedUsers: ReturnType<typeof users.getInitialState>
  /** Whether the next connection replaces a live one without asking. */
  skipDoubleCheck: boolean
  isAllMute: boolean
  /** What analytics tell of the last connection. */
  connectDotInfo: ConnectReport & { dotReady: boolean }
  /** Connects as soon as that sub-channel has been entered. */
  autoConnect?: AutoConnect
  netLostRate?: number
}

const initialState: VoiceConnection = {
  voiceMode: VoiceMode.free,
  canOnWheat: false,
  connectStatus: 'idle',
  connectInfo: { delay: 0, describe: '尝试连接中', type: 'default' },
  canSpeakInPressSpeak: false,
  showTestMicDialog: false,
  firstChannelID: 0,
  secondChannelID: 0,
  connectedUsers: users.getInitialState(),
  skipDoubleCheck: false,
  isAllMute: false,
  connectDotInfo: { dotReady: false },
}

const NAME = 'voiceChannelControlPanel'

export interface ConnectRequest {
  firstChannelID: number
  secondChannelID: number
  /** Asks the user first whether he wants to go there. */
  showConfirm?: boolean | undefined
}

/** The voice control connects, with its own questions and checks. */
export const connectVoiceChannel = createAction<ConnectRequest>(`${NAME}/connectVoiceChannel`)

/** The voice control opens or closes the microphone, if seat, device and rights allow it. */
export const toggleLoundnessInStatusAction = createAction<boolean>(
  `${NAME}/toggleLoundnessInStatusAction`,
)

/** Late reports of an earlier connection must change nothing. */
function ofThisConnection<Payload extends { sid: number }>(
  change: (connected: VoiceConnection['connectedUsers'], payload: Payload) => void,
) {
  return (state: VoiceConnection, { payload }: PayloadAction<Payload>) => {
    if (payload.sid === state.secondChannelID) change(state.connectedUsers, payload)
  }
}

/** The one voice connection. */
export const voiceChannelControlPanelSlice = createSlice({
  name: NAME,
  initialState,
  reducers: {
    setWanted(state, { payload }: PayloadAction<number | undefined>) {
      state.wantedID = payload
    },
    activeControlPanel(state, { payload }: PayloadAction<{ fid: number; sid: number }>) {
      state.connectStatus = 'connecting'
      state.wantedID = undefined
      state.firstChannelID = payload.fid
      state.secondChannelID = payload.sid
      state.canSpeakInPressSpeak = false
    },
    updateVoiceMode(state, { payload }: PayloadAction<VoiceMode>) {
      state.voiceMode = payload
      if (payload === VoiceMode.free) state.canOnWheat = true
    },
    togglePublishStreamState(
      state,
      { payload }: PayloadAction<{ sid: number; isPublish: boolean }>,
    ) {
      if (payload.sid === state.secondChannelID) state.canOnWheat = payload.isPublish
    },
    connectSuccess(state) {
      state.connectStatus = 'connected'
    },
    disconnect: ({ wantedID }) => ({ ...initialState, wantedID }),
    updateConnectInfo(
      state,
      { payload = {} }: PayloadAction<VoiceConnection['connectInfo'] | undefined>,
    ) {
      state.connectInfo = payload
    },
    // Two names, so that listeners can tell a pressed key from a reset.
    setCanSpeakInPressSpeak(state, { payload }: PayloadAction<boolean>) {
      state.canSpeakInPressSpeak = payload
    },
    toggleCanSpeakInPressSpeak(state, { payload }: PayloadAction<boolean>) {
      state.canSpeakInPressSpeak = payload
    },
    updateNetLostRate(state, { payload = 0 }: PayloadAction<number | undefined>) {
      state.netLostRate = payload
    },
    openTestMicDialog(state) {
      state.showTestMicDialog = true
    },
    closeTestMicDialog(state) {
      state.showTestMicDialog = false
    },
    setAutoConnect(state, { payload }: PayloadAction<AutoConnect>) {
      state.autoConnect = payload
    },
    clearAutoConnect(state) {
      state.autoConnect = undefined
    },
    upsertManyConnectUsers: ofThisConnection(
      (connected, { users: some = [] }: { sid: number; users?: VoiceUserInfo[] }) =>
        users.upsertMany(connected, some),
    ),
    upsertOneConnectUser: ofThisConnection(
      (connected, { user }: { sid: number; user: VoiceUserInfo }) =>
        users.upsertOne(connected, user),
    ),
    updateOneConnectUserInfo: ofThisConnection(
      (connected, { id, changes }: { sid: number } & Update<VoiceUserInfo, Id>) =>
        users.updateOne(connected, { id, changes }),
    ),
    updateManyConnectUserInfo: ofThisConnection(
      (connected, { updates }: { sid: number; updates: Update<VoiceUserInfo, Id>[] }) =>
        users.updateMany(connected, updates),
    ),
    removeOneConnectUser: ofThisConnection((connected, { uid }: { sid: number; uid: Id }) =>
      users.removeOne(connected, uid),
    ),
    /** All others have gone. */
    keepConnectUsers: ofThisConnection((connected, { uids }: { sid: number; uids: number[] }) => {
      const gone = connected.ids.filter((uid) => !uids.includes(Number(uid)))
      users.removeMany(connected, gone)
    }),
    skipDoubleCheck(state) {
      state.skipDoubleCheck = true
    },
    cancelSkipDoubleCheck(state) {
      state.skipDoubleCheck = false
    },
    setIsAllMute(state, { payload }: PayloadAction<boolean>) {
      state.isAllMute = payload
    },
    updateConnectDotInfo(state, { payload }: PayloadAction<ConnectReport>) {
      Object.assign(state.connectDotInfo, payload, { dotReady: true })
    },
  },
  extraReducers: (builder) =>
    builder.addCase(channelNicknameChanged, (state, { payload }) => {
      const { uid, firstChannelId, channelNickname = '' } = payload
      if (firstChannelId !== state.firstChannelID) return
      users.updateOne(state.connectedUsers, { id: Number(uid), changes: { channelNickname } })
    }),
})

export function selectVoiceChannelControl(state: RootState): VoiceConnection
export function selectVoiceChannelControl<Key extends keyof VoiceConnection>(
  state: RootState,
  key: Key,
): VoiceConnection[Key]
export function selectVoiceChannelControl(state: RootState, key?: keyof VoiceConnection) {
  const connection = state.channel.voiceChannelControlPanel
  return key === undefined ? connection : connection[key]
}

export const useVoiceChannelControl = createSliceHook(
  (state) => state.channel.voiceChannelControlPanel,
)

export const { selectAll: selectAllConnectUsers } = users.getSelectors(
  (state: RootState) => state.channel.voiceChannelControlPanel.connectedUsers,
)
