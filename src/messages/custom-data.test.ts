import { expect, test } from 'vitest'
import { EnumBizType } from '#common/biz-types'
import { TYPES } from '#common/im/types'
import { withHeaders } from '../chat/list/headers'
import { keysOf } from '../chat/page-enrichment'
import { thumbnailOf } from '../chat/pins/pinned-message'
import { sortReceived } from '../im/received-messages'
import { cardEntriesOf } from './cards/card-entries'
import { toChatListMessage } from './chat-list-message'
import { lotteryOf, readCustomData } from './custom-data'
import { describePinned } from './message-kinds'
import { channelNicknameOf } from './sender-name'

const deep = 10_000
/** What senders may think of; neither of the last two can be made a text. */
const ODD = ['null', '7', '"x"', 'true', '{"a":1}', '[{"a":1}]'].concat(
  '{"toString":1,"valueOf":1}',
  '['.repeat(deep) + ']'.repeat(deep),
)
const CUSTOM_FIELDS = [
  ...['atUserOrder', 'atUsers', 'card', 'customCard', 'defaultDisplayText', 'hyperTextArr'],
  ...['linkTargetTopic', 'messageReply', 'msgMergeType', 'recall', 'senderCustomInfo'],
  ...['showTagList', 'subData', 'subType'],
]
const BIZ_FIELDS = [
  ...['auditTime', 'channelNickname', 'currentMsgSeq', 'curRoundFinishNum', 'description'],
  ...['firstNickname', 'hashUid', 'hintMsg', 'lotteryDesc', 'lotteryId', 'lotteryTime', 'msgSeq'],
  ...['nickname', 'notifyMsg', 'ruleDesc', 'schemeId', 'surveyId', 'title', 'todoAction'],
]
const fill = (names: string[], value: string) =>
  `{${names.map((name) => `"${name}":${value}`).join()}}`

test.each(ODD)('data full of %.30s keep no list from being read', (value) => {
  const cloudCustomData = fill(CUSTOM_FIELDS, value)
  const sent = { from: 'a', to: '@TGS#_@TGS#1-7', sequence: 1, time: 1, cloudCustomData }
  const contents = [...Object.values(EnumBizType), value].map(
    (bizType) => `{"bizType":${bizType},"data":${fill(BIZ_FIELDS, value)}}`,
  )
  const messages = [
    { ...sent, type: TYPES.MSG_TEXT, payload: { text: '' } },
    { ...sent, type: TYPES.MSG_FACE, payload: { data: fill(['id', 'url', 'width'], value) } },
    ...contents.map((data) => ({ ...sent, type: TYPES.MSG_CUSTOM, payload: { data } })),
  ].map(toChatListMessage)
  const rules = { robots: [], robotMergeTime: 1, memo: new Map() }
  expect(withHeaders(rules, messages).messages).toHaveLength(messages.length)
  keysOf(messages)
  sortReceived(messages as never)
  for (const message of messages) {
    const read = [describePinned, thumbnailOf, channelNicknameOf, lotteryOf]
    for (const text of read.map((read) => read(message) ?? '')) expect(text).toBeTypeOf('string')
    expect(cardEntriesOf(readCustomData(message), 'http://a.b')).toBeInstanceOf(Array)
  }
})
