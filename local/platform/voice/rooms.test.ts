import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { textToBytes } from '#common/voice/signalling/codec'
import type { BaseInfo } from '#common/voice/signalling/schema.js'
import { lin, xia, ye } from '../seeds/people'
import { plantSeeds } from '../seeds/seed'
import { VoiceRooms } from './rooms'

const FIRST = 7100004
const SECOND = 7100005

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function open() {
  const { state } = plantSeeds()
  const rooms = new VoiceRooms(state)
  const news: string[] = []
  rooms.listen({
    hasCome: ({ info }) => void news.push(`+${info.user_id}`),
    hasGone: ({ info }) => void news.push(`-${info.user_id}`),
  })
  const enter = (user_id: number, room_id: number, visit = '') => {
    const info = { user_id, room_id, session_id: 0, user_session_id: textToBytes(visit) }
    return rooms.enter(info as BaseInfo, true)
  }
  const people = (id: number) => {
    const room = state.subChannels[id]
    return room ? rooms.peopleIn(room) : []
  }
  return { rooms, enter, people, news }
}

test('somebody is in one room, whether he sat there on the first day or is connected', () => {
  const { rooms, enter, people, news } = open()
  expect(people(FIRST)).toEqual([xia, ye])
  enter(lin, FIRST)
  enter(ye, FIRST)
  expect(people(FIRST)).toEqual([xia, lin, ye])
  const stay = enter(ye, SECOND)
  expect(people(FIRST)).toEqual([xia, lin])
  expect(rooms.roomOf(ye)?.id).toBe(SECOND)
  rooms.leave(stay)
  expect(rooms.roomOf(ye)).toBeUndefined()
  enter(xia, SECOND)
  const moved = [`-${ye}`, `+${ye}`, `-${ye}`, `-${xia}`, `+${xia}`]
  expect(news).toEqual([`+${lin}`, `+${ye}`, ...moved])
})

test('what belongs to an earlier visit touches no later one', () => {
  const { rooms, enter } = open()
  const earlier = enter(lin, FIRST, 'first')
  const later = enter(lin, FIRST, 'second')
  expect(rooms.find({ ...earlier.info, session_id: earlier.id })).toBeUndefined()
  expect(rooms.find(earlier.info)).toBeUndefined()
  expect(rooms.find(later.info)).toBe(later)
  expect(rooms.find({ ...earlier.info, session_id: later.id })).toBe(later)
  rooms.setReachable(later, true)
  rooms.setReachable(earlier, false)
  rooms.leave(earlier)
  vi.advanceTimersByTime(11_000)
  expect(rooms.stayOf(lin)).toBe(later)
})

test('who has been out of reach for 13 s, or silent for 45 s, has left', () => {
  const { rooms, enter, people } = open()
  const reachable = enter(lin, FIRST)
  rooms.setReachable(reachable, true)
  rooms.setReachable(reachable, false)
  vi.advanceTimersByTime(9_000)
  rooms.setReachable(reachable, true)
  vi.advanceTimersByTime(30_000)
  rooms.keepAlive(reachable)
  vi.advanceTimersByTime(44_000)
  expect(people(FIRST)).toContain(lin)
  vi.advanceTimersByTime(1_000)
  expect(people(FIRST)).not.toContain(lin)

  enter(lin, FIRST)
  vi.advanceTimersByTime(13_000)
  expect(people(FIRST)).not.toContain(lin)
})
