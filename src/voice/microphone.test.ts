import { expect, test } from 'vitest'
import { calcSpeakStatus, type Microphone, switchMicrophone } from './microphone'
import { type SpeakStatus, ToggleMicStatusReason } from './voice-settings'

const Reason = ToggleMicStatusReason

function microphone(micPerm: SpeakStatus[], isOpen = false): Microphone {
  return { micPerm, loundnessInStatus: isOpen, speakStatus: calcSpeakStatus(micPerm) }
}

test.each<[SpeakStatus[], SpeakStatus]>([
  [[2, 6, 2], 6],
  [[2, 5, 4], 5],
  [[6, 4], 4],
  [[3], 3],
  [[], 1],
])('%j gives the speaking state %i', (codes, status) => {
  expect(calcSpeakStatus(codes)).toBe(status)
})

test.each<[string, Microphone, ToggleMicStatusReason, boolean | undefined, Microphone | undefined]>(
  [
    ['a banned user can’t open it', microphone([4]), Reason.手动切换, true, undefined],
    ['nor close it', microphone([6], true), Reason.手动切换, false, undefined],
    ['the user opens it', microphone([2]), Reason.手动切换, true, microphone([], true)],
    ['the user closes it', microphone([], true), Reason.手动切换, false, microphone([2])],
    ['a ban closes it', microphone([2, 6], true), Reason.被禁言, true, microphone([2, 6, 4])],
    ['a lost right replaces a ban', microphone([4]), Reason.没有说话权, true, microphone([5])],
    ['a lost device closes it', microphone([], true), Reason.没有设备, true, microphone([6])],
    ['a new device leaves it closed', microphone([6, 2]), Reason.插入设备, true, microphone([2])],
    ['off the seat', microphone([], true), Reason.组队模式下麦, true, microphone([2])],
    [
      'back to normal while open',
      microphone([4, 6], true),
      Reason.切换为正常,
      undefined,
      microphone([6], true),
    ],
    [
      'back to normal while closed',
      microphone([4, 6]),
      Reason.切换为正常,
      undefined,
      microphone([6, 2]),
    ],
    [
      'for any other reason nothing else changes',
      microphone([2]),
      99 as ToggleMicStatusReason,
      true,
      microphone([2], true),
    ],
    ['joined with it closed', microphone([4]), Reason.连麦初始化, false, microphone([2])],
  ],
)('%s', (_name, before, reason, wanted, after) => {
  expect(switchMicrophone(before, reason, wanted)).toEqual(after)
})
