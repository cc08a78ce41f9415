import { expect, test } from 'vitest'
import { toChatListMessage } from '../messages/chat-list-message'
import { readBizData } from '../messages/custom-data'
import { keysOf, withCardStates, withReactions } from './page-enrichment'

const card = (sequence: number, bizType: number, data: object) =>
  toChatListMessage({
    ID: `${sequence}`,
    sequence,
    type: 'TIMCustomElem',
    payload: { data: JSON.stringify({ bizType, data }) },
  })

const page = [
  card(1, 1301, { lotteryId: 9, status: 1 }),
  card(2, 1302, { lotteryId: 9 }),
  card(3, 1303, { surveyId: 4, status: 0 }),
  card(4, 1305, { schemeId: 7, teamState: 1, minShowGrade: '青铜' }),
]

test('a page asks for the states of its cards and for all reactions', () => {
  expect(keysOf(page)).toEqual({
    emoSeqList: [1, 2, 3, 4],
    lotteryList: ['1'],
    collectionList: [3],
    schemeIdList: [4],
  })
  const reactions = withReactions(page, { 2: { emoList: [{ declareEmoticonId: 5 }] } })
  expect(reactions.map(({ emojiList }) => emojiList?.length)).toEqual([0, 1, 0, 0])
})

test('each card takes the state that is its own', () => {
  const cards = withCardStates(page, {
    1301: { a: { lotteryId: '9', status: 2 } },
    1303: { a: { msgSeq: '3', status: 1 } },
    1305: { a: { schemeId: 7, maxShowGrade: '王者', minShowGrade: '' } },
  })
  expect(cards.map((message) => readBizData(message).data)).toEqual([
    { lotteryId: '9', status: 2 },
    { lotteryId: 9 },
    { surveyId: 4, status: 1 },
    { schemeId: 7, teamState: 2, minShowGrade: '青铜', maxShowGrade: '王者' },
  ])
})
