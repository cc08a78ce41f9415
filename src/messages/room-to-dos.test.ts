import { expect, test } from 'vitest'
import { DC } from './room-to-dos'

test('late listeners hear the last value, objects merge, and nothing else is taken', () => {
  const dc = new DC()
  const todoList = [{ todoId: 1 }]
  dc.push('todoList', { todoList })
  // @ts-expect-error another field than the key has
  dc.push('todoList', { more: 1 })
  const heard: unknown[] = []
  dc.get('todoList').subscribe((value) => heard.push(value))
  // @ts-expect-error a number is no object
  expect(() => dc.push('todoList', 5)).toThrow('common.push data must be an object')
  dc.push('todoList', { todoList: [] }, true)
  expect(heard).toEqual([{ todoList, more: 1 }, { todoList: [] }])
  expect(dc.last('todoList')).toEqual({ todoList: [] })
})
