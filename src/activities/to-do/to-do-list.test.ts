import { expect, test } from 'vitest'
import type { TodoEntry } from '../../messages/room-to-dos'
import { addNews, openToDos } from './to-do-list'

const newsOf = (...entries: TodoEntry[]) => entries.reduce(addNews, {})

test('members see what they have still to do, managers whatever is open', () => {
  const list = [3, 1, 0, 2].map((todoStatus, index) => ({ todoId: index + 1, todoStatus }))
  const idsFor = (manages: boolean) => openToDos(list, {}, manages).map(({ todoId }) => todoId)
  expect([idsFor(false), idsFor(true)]).toEqual([
    [2, 4],
    [1, 2, 4],
  ])
})

test('news change the list in any order, and what is older than it changes nothing', () => {
  const list = [{ todoId: 2, todoStatus: 2, todoFinishNum: 7 }]
  const late = newsOf({ todoId: 2, todoFinishNum: 5 }, { todoId: 2, todoStatus: 1 }, { todoId: 9 })
  expect(openToDos(list, late, false)).toEqual(list)
  const counted = newsOf({ todoId: 2, todoFinishNum: 9 }, { todoId: 2, todoFinishNum: 8 })
  expect(openToDos(list, counted, false)).toMatchObject([{ todoFinishNum: 9 }])
  expect(openToDos(list, newsOf({ todoId: 2, todoStatus: 3 }), false)).toEqual([])
})
