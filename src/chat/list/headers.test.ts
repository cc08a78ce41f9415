import { expect, test } from 'vitest'
import { type IMRecord, toChatListMessage } from '../../messages/chat-list-message'
import { type HeaderRules, withHeaders } from './headers'

const noRules: HeaderRules = { robots: ['robot'], robotMergeTime: 1, memo: new Map() }

const payload = { text: '' }

/** Messages of one sender a second apart, unless they say otherwise. */
const headersOf = (records: (IMRecord & { localNextNewMerge?: boolean })[]) =>
  withHeaders(
    noRules,
    records.map(({ localNextNewMerge = false, ...record }, place) => ({
      ...toChatListMessage({ ID: `${place}`, time: 1000 + place, from: 'lin', payload, ...record }),
      localNextNewMerge,
    })),
  ).messages.map(({ hasUserInfo }) => hasUserInfo)

const kinds = (...msgMergeType: unknown[]) => ({
  cloudCustomData: JSON.stringify({ msgMergeType }),
})
const picture = { type: 'TIMImageElem', ...kinds(3) }
const welcome = { type: 'TIMCustomElem', payload: { data: '{"bizType":1309,"data":{}}' } }

test.each([
  [
    '179 s after the group began',
    [{ time: 0 }, { time: 100 }, { time: 179 }],
    [true, false, false],
  ],
  ['180 s after the group began', [{ time: 0 }, { time: 100 }, { time: 180 }], [true, false, true]],
  ['another sender', [{}, { from: 'xia' }], [true, true]],
  ['the fourth picture', [picture, picture, picture, picture], [true, false, false, true]],
  ['a text after a picture', [picture, kinds(1)], [true, true]],
  ['two texts with anchors', [kinds(1, 6), kinds(1, 6)], [true, true]],
  ['cards that join nothing', [kinds(99), kinds(99)], [true, true]],
  ['a message that names no kind', [kinds(99), {}], [true, false]],
  ['a line and what follows it', [{}, welcome, {}], [true, false, true]],
  ['a revoked message and what follows it', [{}, { isRevoked: true }, {}], [true, false, true]],
  ['a kind that has no row', [{}, { payload: undefined }, {}], [true, false, true]],
  ['a folded text', [{ localNextNewMerge: true }, {}], [true, true]],
  [
    "a robot's messages of one second",
    [
      { from: 'robot', time: 5 },
      { from: 'robot', time: 5 },
      { from: 'robot', time: 6 },
    ],
    [true, false, true],
  ],
])('%s', (_name, records, headers) => {
  expect(headersOf(records)).toEqual(headers)
})

test('a message that comes back keeps its header, and the latest 1,000 are remembered', () => {
  const messages = Array.from({ length: 1001 }, (_, place) =>
    toChatListMessage({ ID: `${place}`, time: 1000, from: 'lin', payload }),
  )
  const { rules } = withHeaders(noRules, messages)
  const again = withHeaders(rules, messages.slice(1, 3)).messages
  expect(again.map(({ hasUserInfo }) => hasUserInfo)).toEqual([false, false])
  expect(rules.memo.size).toBe(1000)
  expect(rules.memo.has('0')).toBe(false)
})
