import { expect, test } from 'vitest'
import { moveCursor, NOWHERE, positionOf, withToken } from './commands'

test.each([
  ['from nowhere down to the first', NOWHERE, 'ArrowDown', 3, 0],
  ['from nowhere up to the last', NOWHERE, 'ArrowUp', 3, 2],
  ['from the last to the first', 2, 'ArrowDown', 3, 0],
  ['from the first to the last', 0, 'ArrowUp', 3, 2],
  ['nowhere to the side', 1, 'ArrowRight', 3, 1],
  ['nowhere without commands', NOWHERE, 'ArrowUp', 0, NOWHERE],
])('an arrow key leads %s', (_, cursor, key, count, next) => {
  expect(moveCursor(cursor, key, count)).toBe(next)
})

test('a command of two robots has the place that it has at the first', () => {
  const help = { key: 'help', type: 0 }
  const commands = [{ key: 'roll', type: 0 }, help, { key: 'help', type: 1 }, { ...help }]
  expect(commands.map((each) => positionOf(commands, each))).toEqual([1, 2, 3, 2])
  expect(positionOf(commands, { key: 'other', type: 0 })).toBe(-1)
})

test.each([
  ['https://a.example/robot', 'https://a.example/robot?token=t%26u'],
  ['https://a.example/robot?for=robot', 'https://a.example/robot?for=robot&token=t%26u'],
  ['https://a.example/robot#/rules?id=1', 'https://a.example/robot?token=t%26u#/rules?id=1'],
  ['https://a.example/?q=%E4%BD%A0+b#/x', 'https://a.example/?q=%E4%BD%A0+b&token=t%26u#/x'],
])('the token joins the query of %s', (address, expected) => {
  expect(withToken(address, 't&u')).toBe(expected)
})
