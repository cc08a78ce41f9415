import { expect, test } from 'vitest'
import { SpeakState, type Standing, speakStateOf, timeFormat } from './speak-state'

const free: Standing = {
  isInside: true,
  maySpeak: true,
  isMuted: false,
  slowSpeedMode: 60,
  slowSpeedLimitTime: 0,
  since: 100_000,
}

test.each<[Partial<Standing>, SpeakState]>([
  [{}, SpeakState.FREE],
  [{ isInside: false, maySpeak: false }, SpeakState.VISITOR],
  [{ maySpeak: false, slowSpeedLimitTime: 150 }, SpeakState.NO_RIGHT],
  [{ slowSpeedLimitTime: 150 }, SpeakState.SLOW_MODE],
  [{ slowSpeedLimitTime: 100 }, SpeakState.FREE],
  [{ slowSpeedLimitTime: 150, slowSpeedMode: 0 }, SpeakState.FREE],
  [{ isMuted: true, isInside: false, slowSpeedLimitTime: 150 }, SpeakState.MUTED],
])('with %o the bar is in state %i', (standing, state) => {
  expect(speakStateOf({ ...free, ...standing }, undefined, 100_000)).toBe(state)
})

test('a refusal holds until the standing changes, and a mute wins over it', () => {
  const refusal = { code: SpeakState.NO_PHONE, standing: free }
  const muted = { ...free, isMuted: true }
  expect(speakStateOf(free, refusal, 100_000)).toBe(SpeakState.NO_PHONE)
  expect(speakStateOf({ ...free }, refusal, 100_000)).toBe(SpeakState.FREE)
  expect(speakStateOf(muted, { ...refusal, standing: muted }, 100_000)).toBe(SpeakState.MUTED)
})

test('a limit further away than slow mode itself counts no longer than that', () => {
  const standing = { ...free, slowSpeedLimitTime: 10_000 }
  expect(speakStateOf(standing, undefined, 159_999)).toBe(SpeakState.SLOW_MODE)
  expect(speakStateOf(standing, undefined, 160_000)).toBe(SpeakState.FREE)
})

test.each([
  [59_000, false, '00:59'],
  [59_000, true, '00:00:59'],
  [3_600_000, true, '60:00'],
  [3_601_000, false, '01:00:01'],
  [7_200_000, false, '02:00:00'],
  [90_000_000, false, '25:00:00'],
])('%i ms show as %s', (waiting, withHours, text) => {
  expect(timeFormat(waiting, withHours)).toBe(text)
})
