import { createEntityAdapter, createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { shallowEqual } from 'react-redux'
import type { RootState } from '../start/create-store'
import { useAppSelector } from '../store/app-hooks'
import { createSliceHook } from '../store/slice-hook'
import { calcSpeakStatus, type Microphone, switchMicrophone } from './microphone'
import { type HintSound, SOUND_CONFIG, type SoundType } from './sounds'
import {
  INPUT_TYPE,
  SpeakStatus,
  type ToggleMicStatusReason,
  VOICE_EFFECT_MODE,
} from './voice-settings'

export interface MediaDevice {
  deviceId: string
  label: string
  kind: string
  groupId: string
}

const sounds = createEntityAdapter({ selectId: ({ urlKey }: HintSound) => urlKey })

interface Sound extends Microphone {
  /** The hint sound to play now. */
  currentHitKey: SoundType | ''
  data: ReturnType<typeof sounds.getInitialState>
  /** Of the hint sounds, from 0 to 100. */
  volume: number
  /** Of a test play; 0 stands for the volume of all hint sounds. */
  testVolume: number
  type: INPUT_TYPE
  effectType: VOICE_EFFECT_MODE
  /** From 0 to 300. */
  inputVolume: number
  /** From 0 to 100. */
  outputVolume: number
  /** Key names of each combination, by HOT_KEY_TYPE. */
  hotKeys: (string[] | null)[]
  /** Whether the speaker is on. */
  loundnessOutStatus: boolean
  /** Microphone as it was before the speaker was muted. */
  prevLoundnessInStatus?: boolean
  prevInputVolume?: number
  inputDevice?: MediaDevice
  outputDevice?: MediaDevice
}

const DEFAULT_HOT_KEYS = [['F2'], null, null]

const initialState: Sound = {
  currentHitKey: '',
  data: sounds.setAll(sounds.getInitialState(), SOUND_CONFIG),
  volume: 50,
  testVolume: 0,
  type: INPUT_TYPE.按键说话,
  effectType: VOICE_EFFECT_MODE.开黑模式,
  inputVolume: 60,
  outputVolume: 100,
  hotKeys: DEFAULT_HOT_KEYS,
  loundnessOutStatus: true,
  loundnessInStatus: false,
  speakStatus: SpeakStatus.正常,
  micPerm: [],
}

const AUDIBLE = 50

function openMicrophone(state: Sound) {
  state.loundnessInStatus = true
  if (state.inputVolume <= 0) state.inputVolume = AUDIBLE
}

function forgetMicrophone(state: Sound) {
  state.prevLoundnessInStatus = undefined
  state.prevInputVolume = undefined
}

/** Sound and voice settings, and whether the user himself speaks and hears. */
export const soundSlice = createSlice({
  name: 'sound',
  initialState,
  reducers: {
    initAll(state, { payload }: PayloadAction<HintSound[]>) {
      sounds.upsertMany(state.data, payload)
    },
    toggleSetting(state, { payload }: PayloadAction<Pick<HintSound, 'urlKey' | 'isHit'>>) {
      const { urlKey: id, isHit } = payload
      sounds.updateOne(state.data, { id, changes: { isHit } })
    },
    hitPlay(state, { payload }: PayloadAction<SoundType>) {
      state.currentHitKey = payload
    },
    hitPlayOver(state) {
      state.currentHitKey = ''
      state.testVolume = 0
    },
    hitTestVolume(state, { payload }: PayloadAction<number>) {
      state.testVolume = payload
    },
    setVolume(state, { payload }: PayloadAction<number>) {
      state.volume = payload
    },
    setInputVolume(state, { payload }: PayloadAction<number>) {
      forgetMicrophone(state)
      state.inputVolume = payload
    },
    setOutputVolume(state, { payload }: PayloadAction<number>) {
      state.outputVolume = payload
    },
    updateInputType(state, { payload }: PayloadAction<INPUT_TYPE>) {
      state.type = payload
    },
    updateEffectType(state, { payload }: PayloadAction<VOICE_EFFECT_MODE>) {
      state.effectType = payload
    },
    updateHotKey(state, { payload }: PayloadAction<{ type: number; hk?: string[] | null }>) {
      const { type, hk = null } = payload
      const hotKeys = state.hotKeys ?? DEFAULT_HOT_KEYS
      state.hotKeys = type < DEFAULT_HOT_KEYS.length ? hotKeys.with(type, hk) : hotKeys
    },
    setLoundnessInStatus(
      state,
      { payload }: PayloadAction<{ status?: boolean; toggleReason: ToggleMicStatusReason }>,
    ) {
      state.micPerm ??= []
      const microphone = switchMicrophone(state, payload.toggleReason, payload.status)
      if (!microphone) return
      forgetMicrophone(state)
      if (microphone.loundnessInStatus) openMicrophone(state)
      Object.assign(state, microphone)
    },
    muteVoiceSuccess(state) {
      state.loundnessInStatus = false
    },
    unmuteVoiceSuccess(state) {
      if (!state.loundnessInStatus) openMicrophone(state)
    },
    unmuteVoiceError(state) {
      state.loundnessInStatus = false
    },
    muteVoiceByLoundnessOut(state) {
      state.prevLoundnessInStatus = state.loundnessInStatus
      state.prevInputVolume = state.inputVolume
      state.loundnessInStatus = false
    },
    revertLoundnessInStatus(state) {
      state.loundnessInStatus = state.prevLoundnessInStatus ?? state.loundnessInStatus
      state.inputVolume = state.prevInputVolume ?? state.inputVolume
      forgetMicrophone(state)
    },
    /** Reports of the engine show only while nothing keeps the microphone closed. */
    setSpeakStatus(
      state,
      { payload }: PayloadAction<{ speakStatus: SpeakStatus; isResetMicPerm?: boolean }>,
    ) {
      state.speakStatus = payload.speakStatus
      if (payload.isResetMicPerm) {
        if (payload.speakStatus === SpeakStatus.正常) state.micPerm = []
        return
      }
      const blocked = calcSpeakStatus(state.micPerm ?? [])
      if (blocked !== SpeakStatus.正常 && blocked !== SpeakStatus.说话中)
        state.speakStatus = blocked
    },
    setLoundnessOutStatus(state, { payload }: PayloadAction<boolean>) {
      state.loundnessOutStatus = payload
      if (payload && state.outputVolume <= 0) state.outputVolume = AUDIBLE
    },
    updateCurrentInputDevice(state, { payload }: PayloadAction<MediaDevice | undefined>) {
      state.inputDevice = payload
    },
    updateCurrentOutputDevice(state, { payload }: PayloadAction<MediaDevice | undefined>) {
      state.outputDevice = payload
    },
    /** @offered */
    initialSetting: () => initialState,
  },
})

/** Settings written before version 4 fit the present ones so little that everybody starts anew. */
export const soundMigrations = { 4: () => structuredClone(initialState) }

export function selectSoundSetting(state: RootState): Sound
export function selectSoundSetting<Key extends keyof Sound>(state: RootState, key: Key): Sound[Key]
export function selectSoundSetting(state: RootState, key?: keyof Sound) {
  return key === undefined ? state.common.sound : state.common.sound[key]
}

export const useSoundSetting = createSliceHook((state) => state.common.sound)

export const { selectEntities: selectSoundHintEntities } = sounds.getSelectors(
  (state: RootState) => state.common.sound.data,
)

export const useSoundHintEntities = () => useAppSelector(selectSoundHintEntities, shallowEqual)
