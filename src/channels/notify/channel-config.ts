import { createSlice, original, type PayloadAction } from '@reduxjs/toolkit'
import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'
import { mergeState } from '../../store/merge-state'
import { userLeft } from '../../store/per-user'
import { says } from '../../store/says'

type Id = string | number

export interface FirstChannelConfig {
  channelNotifyStatus?: number
  lotteryNotifyStatus?: number
  /** Identity groups whose mentions alert. */
  identityList?: unknown[]
  identityNotifyStatus?: number
  /** Whether the user is a member. */
  inside?: number | boolean
}

export interface SecondChannelConfig {
  parentChannelID?: Id
  secondChannelId?: Id
  notifyStatus?: number
  lockStatus?: number
  identityNotifyStatus?: number
  canView?: boolean
}

export interface ResizeConfig {
  /** By name of the image host. */
  resize?: Record<string, { fixed?: string[] }>
}

interface Config {
  TIMReady: boolean
  commonConfigReady: boolean
  firstChannelConfig: Record<string, FirstChannelConfig>
  secondChannelConfig: Record<string, SecondChannelConfig>
  /** The client's static configuration, as the web API gives it. */
  commonConfig: Record<string, unknown>
  clearAllHint: boolean
  resizeConfig: ResizeConfig
}

const initialState: Config = {
  TIMReady: false,
  commonConfigReady: false,
  firstChannelConfig: {},
  secondChannelConfig: {},
  commonConfig: {},
  clearAllHint: false,
  resizeConfig: {},
}

/** As the reducer found them. Looking through a thousand drafts takes long. */
const toPlain = <Entry>(entries: Record<string, Entry>) =>
  (original(entries as object) ?? {}) as Record<string, Entry>

function update<Entry extends object>(
  entries: Record<string, Entry>,
  changes: Record<string, Partial<Entry>>,
) {
  const known = toPlain(entries)
  for (const [id, change] of Object.entries(changes)) {
    if (says(known[id], change)) continue
    const entry = entries[id]
    if (entry) Object.assign(entry, change)
    else entries[id] = change as Entry
  }
}

const isSameId = (one: Id | undefined, other: Id) => Number(one ?? 0) === Number(other)

function removeWhere<Entry>(entries: Record<string, Entry>, isGone: (entry: Entry) => boolean) {
  const known = toPlain(entries)
  for (const [id, entry] of Object.entries(known)) if (isGone(entry)) delete entries[id]
}

/** Notification and lock settings by channel, and what the servers configure for every client. */
export const configSlice = createSlice({
  name: 'config',
  initialState,
  reducers: {
    /** @offered */
    updateAllConfig: (state, { payload }: PayloadAction<Partial<Config>>) =>
      mergeState(state, payload),
    /** @offered */
    updateSingleConfig(state, { payload }: PayloadAction<Partial<Config>>) {
      Object.assign(state, payload)
    },
    updateFirstChannelConfigByID(
      state,
      { payload }: PayloadAction<{ id: Id; changes: FirstChannelConfig }>,
    ) {
      update(state.firstChannelConfig, { [payload.id]: payload.changes })
    },
    updateFirstChannelConfig(
      state,
      { payload }: PayloadAction<Record<string, FirstChannelConfig>>,
    ) {
      update(state.firstChannelConfig, payload)
    },
    updateSecondChannelConfig(
      state,
      { payload }: PayloadAction<Record<string, SecondChannelConfig>>,
    ) {
      update(state.secondChannelConfig, payload)
    },
    removeSecondChannelByFirstChannelID(
      state,
      { payload: { firstChannelID } }: PayloadAction<{ firstChannelID: Id }>,
    ) {
      removeWhere(state.secondChannelConfig, ({ parentChannelID }) =>
        isSameId(parentChannelID, firstChannelID),
      )
    },
    removeNotEnabledSecondChannelConfig(
      state,
      {
        payload: { firstChannelID, enabledSecondConfigIds },
      }: PayloadAction<{ firstChannelID: Id; enabledSecondConfigIds: Id[] }>,
    ) {
      const enabled = new Set(enabledSecondConfigIds.map(Number))
      removeWhere(
        state.secondChannelConfig,
        ({ parentChannelID, secondChannelId }) =>
          isSameId(parentChannelID, firstChannelID) && !enabled.has(Number(secondChannelId ?? 0)),
      )
    },
    clearSecondChannelViewPermitByFirstChannel(
      state,
      { payload: { firstChannelID } }: PayloadAction<{ firstChannelID: Id }>,
    ) {
      const known = Object.entries(toPlain(state.secondChannelConfig))
      for (const [id, { parentChannelID, canView }] of known) {
        const entry = state.secondChannelConfig[id]
        if (entry && canView !== false && isSameId(parentChannelID, firstChannelID)) {
          entry.canView = false
        }
      }
    },
    updateSecondChannelNotifyStatus(
      state,
      { payload: { sid, status } }: PayloadAction<{ sid?: Id; status: number }>,
    ) {
      const entry = sid ? state.secondChannelConfig[sid] : undefined
      if (entry) entry.notifyStatus = status
    },
    /** @offered */
    updateClearAllHint(state, { payload }: PayloadAction<boolean>) {
      state.clearAllHint = payload
    },
    updateStaticConfig(state, { payload }: PayloadAction<Record<string, unknown>>) {
      state.commonConfig = payload
      state.commonConfigReady = true
    },
    updateResizeConfig(state, { payload }: PayloadAction<ResizeConfig>) {
      state.resizeConfig = payload
    },
  },
  extraReducers: (builder) =>
    builder.addCase(userLeft, (state) => {
      // The next user must not be notified through the groups of this one.
      state.firstChannelConfig = {}
      state.secondChannelConfig = {}
      state.clearAllHint = false
    }),
})

export const selectFirstChannelConfig = ({ common }: RootState, fid: Id) =>
  common.config.firstChannelConfig[fid]

export const selectCommonConfig = ({ common }: RootState) => common.config.commonConfig
/** @offered */
export const useCommonConfig = () => useAppSelector(selectCommonConfig)
