import { expect, test, vi } from 'vitest'
import { EventEmitter } from './event-emitter'

const emitter = () => new EventEmitter<{ opened: string; closed: undefined }>()

test('listeners hear what is said after they came, those for one time once', () => {
  const events = emitter()
  const [always, once] = [vi.fn(), vi.fn()]
  expect(events.emit('opened', 'too early')).toBe(false)
  events.on('opened', always).once('opened', once)
  expect(events.emit('opened', 'first')).toBe(true)
  events.emit('opened', 'second', 2, 3)
  expect(always.mock.calls).toEqual([['first'], ['second', 2, 3]])
  expect(once.mock.calls).toEqual([['first']])
})

test('a listener that leaves while an event is told does not cut others off', () => {
  const events = emitter()
  const last = vi.fn()
  const leaving = () => events.off('opened', leaving).off('opened', last)
  events.on('opened', leaving).on('opened', last)
  events.emit('opened', 'now')
  expect(last).toHaveBeenCalledOnce()
  expect(events.emit('opened', 'later')).toBe(false)
})

test('off removes what fits everything given', () => {
  const listener = vi.fn()
  const [one, other] = [{}, {}]
  const heard = (leave: (events: ReturnType<typeof emitter>) => void) => {
    const events = emitter().on('opened', listener, one).once('opened', listener, other)
    events.on('closed', listener)
    leave(events)
    listener.mockClear()
    events.emit('opened', '')
    events.emit('closed')
    return listener.mock.contexts.map((context) => [one, other, events].indexOf(context as object))
  }
  expect(heard((events) => events.off('opened', () => {}))).toEqual([0, 1, 2])
  expect(heard((events) => events.off('opened', listener))).toEqual([2])
  expect(heard((events) => events.off('opened', listener, other))).toEqual([0, 2])
  expect(heard((events) => events.off('opened', listener, undefined, true))).toEqual([0, 2])
  expect(heard((events) => events.off('opened'))).toEqual([2])
  expect(heard((events) => events.off())).toEqual([])
})
