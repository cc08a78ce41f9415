import { expect, test } from 'vitest'
import { soundSlice } from './sound'
import { SpeakStatus, ToggleMicStatusReason } from './voice-settings'

const { reducer, actions } = soundSlice
const initialState = reducer(undefined, { type: '' })
const run = (...steps: Parameters<typeof reducer>[1][]) => steps.reduce(reducer, initialState)

test('a muted speaker gives the microphone back as it was, unless it was changed meanwhile', () => {
  const open = actions.setLoundnessInStatus({
    status: true,
    toggleReason: ToggleMicStatusReason.手动切换,
  })
  const { muteVoiceByLoundnessOut: mute, revertLoundnessInStatus: revert } = actions
  const quiet = actions.setInputVolume(0)
  expect(run(open, mute())).toMatchObject({ loundnessInStatus: false, inputVolume: 60 })
  expect(run(open, mute(), revert())).toMatchObject({ loundnessInStatus: true, inputVolume: 60 })
  expect(run(open, mute(), quiet, revert())).toMatchObject({
    loundnessInStatus: false,
    inputVolume: 0,
  })
  expect(run(revert())).toEqual(initialState)
  expect(run(quiet, open)).toMatchObject({ loundnessInStatus: true, inputVolume: 50 })
})

test('a report of the engine never hides what keeps the microphone closed', () => {
  const { setLoundnessInStatus, setSpeakStatus } = actions
  const banned = setLoundnessInStatus({ toggleReason: ToggleMicStatusReason.被禁言 })
  const speaking = { speakStatus: SpeakStatus.说话中 }
  expect(run(setSpeakStatus(speaking)).speakStatus).toBe(SpeakStatus.说话中)
  expect(run(banned, setSpeakStatus(speaking)).speakStatus).toBe(SpeakStatus.被禁言)
  const lifted = { speakStatus: SpeakStatus.正常, isResetMicPerm: true }
  expect(run(banned, setSpeakStatus(lifted), setSpeakStatus(speaking))).toMatchObject(speaking)
})

test('a speaker that is turned on can be heard', () => {
  const { setLoundnessOutStatus: turn, setOutputVolume } = actions
  expect(run(setOutputVolume(0), turn(false)).outputVolume).toBe(0)
  expect(run(setOutputVolume(0), turn(true)).outputVolume).toBe(50)
  expect(run(setOutputVolume(20), turn(true)).outputVolume).toBe(20)
})

test('hotkeys can be set where a stored record has none', () => {
  const stored = { ...initialState, hotKeys: undefined as never }
  const set = (type: number) => reducer(stored, actions.updateHotKey({ type, hk: ['F3'] })).hotKeys
  expect([set(2), set(3)]).toEqual([
    [['F2'], null, ['F3']],
    [['F2'], null, null],
  ])
})
