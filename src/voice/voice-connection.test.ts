import { expect, test } from 'vitest'
import { voiceChannelControlPanelSlice } from './voice-connection'
import { VoiceMode } from './voice-settings'

const { reducer, actions } = voiceChannelControlPanelSlice

test('late reports of another sub-channel change nothing, and users may come as texts', () => {
  const report = (sid: number) => [
    actions.upsertManyConnectUsers({ sid, users: [{ uid: 1 }, { uid: 2 }] }),
    actions.upsertOneConnectUser({ sid, user: { uid: 3 } }),
    actions.upsertOneConnectUser({ sid, user: { uid: '3', isAudioMuted: true } }),
    actions.updateOneConnectUserInfo({ sid, id: 1, changes: { isVoiceMuted: true } }),
    actions.updateManyConnectUserInfo({ sid, updates: [{ id: '3', changes: { voiceStatus: 4 } }] }),
    actions.removeOneConnectUser({ sid, uid: '2' }),
    actions.togglePublishStreamState({ sid, isPublish: true }),
  ]
  const connected = reducer(undefined, actions.activeControlPanel({ fid: 5, sid: 52 }))
  expect(report(51).reduce(reducer, connected)).toBe(connected)
  expect(report(52).reduce(reducer, connected)).toMatchObject({
    canOnWheat: true,
    connectedUsers: {
      ids: [1, 3],
      entities: { 1: { uid: 1, isVoiceMuted: true }, 3: { isAudioMuted: true, voiceStatus: 4 } },
    },
  })
})

test('everybody may speak in free mode, and keeps the seat when seats are introduced', () => {
  const change = (canOnWheat: boolean, mode: VoiceMode) =>
    reducer({ ...reducer(undefined, { type: '' }), canOnWheat }, actions.updateVoiceMode(mode))
      .canOnWheat
  expect(change(false, VoiceMode.free)).toBe(true)
  expect(change(true, VoiceMode.team)).toBe(true)
  expect(change(false, VoiceMode.team)).toBe(false)
})
