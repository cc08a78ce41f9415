import { expect, test } from 'vitest'
import { toConnectedPeople, toPeopleRows } from './voice-people'

const people = [1, 2, 3, 4, 5, 6].map((uid) => ({ uid, nickname: `${uid}` }))

test('five people stand there by name, of nine the last ones are counted', () => {
  expect(toPeopleRows(people.slice(0, 5), 5)).toMatchObject({ folded: [], more: 0 })
  const { single, folded, more } = toPeopleRows(people, 9)
  expect([single.length, folded.length, more]).toEqual([4, 2, 5])
})

test('in his own room the user comes first, then who spoke last', () => {
  const users = [
    { uid: 1, lastVoiceUnMuteTime: 10 },
    { uid: 2, lastVoiceUnMuteTime: 30 },
    { uid: 3, lastVoiceUnMuteTime: 20 },
  ]
  const shown = toConnectedPeople(users, { uid: '3', isVoiceMuted: true })
  expect(shown.map(({ uid }) => Number(uid))).toEqual([3, 2, 1])
  expect(shown[0]?.isVoiceMuted).toBe(true)
})
