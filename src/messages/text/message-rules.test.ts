import { expect, test } from 'vitest'
import { MSG_AT_ALL, MSG_AT_IDENTITY_GROUP } from '#common/engines/im-records'
import { MSG_TYPE } from '../../im/element-numbers'
import { toChatListMessage } from '../chat-list-message'
import { toChunks } from './chunks'
import { describeCollectionForm, getAtText } from './custom-payloads'
import { mergeTypeOf } from './merge-type'
import type { TextPayloadPart } from './parts'
import { describeSent } from './send-dot'

const text: TextPayloadPart = { type: 'text', value: '好' }
const anchor: TextPayloadPart = { type: '#', value: '#a ', key: '7', link: '/', target: '_self' }

test.each<[keyof typeof MSG_TYPE, boolean, TextPayloadPart[], number[]]>([
  ['TIMTextElem', false, [text], [1]],
  ['CustomTextAtElem', false, [anchor], [6]],
  ['CustomTextAtElem', false, [anchor, anchor], [1, 6]],
  ['CustomTextAtElem', false, [text, anchor], [1, 6]],
  ['TIMTextElem', false, [], []],
  ['TIMImageElem', false, [], [3]],
  ['TIMImageElem', true, [], [2]],
  ['TIMVideoFileElem', false, [], [3]],
  ['TIMFaceElem', false, [], [2]],
  ['TIMCustomElem', false, [], []],
])('%s (sticker: %s) of %j joins %j', (kind, isSticker, parts, mergeType) => {
  expect(mergeTypeOf(MSG_TYPE[kind], isSticker, () => parts)).toEqual(mergeType)
})

test('analytics learn of a text how long it is, which emoji it has and whom it mentions', () => {
  const atUserList = ['u1', MSG_AT_ALL, `${MSG_AT_IDENTITY_GROUP}7`]
  expect(describeSent({ text: '[微笑]x[微笑][赞][没有]', atUserList })).toEqual({
    _msg_num: '16',
    _emoji_name_pv: '[微笑]#2,[赞]#1',
    _at_msg_type: '1,2,3',
  })
})

test('a collection form names its winners, in lines or in one', () => {
  const form = (data: object, customData: object) =>
    toChatListMessage({
      type: 'TIMCustomElem',
      payload: { data: JSON.stringify({ bizType: 1303, data }) },
      cloudCustomData: JSON.stringify(customData),
      atUserList: ['u1', 'u2', 'u3'],
    })
  const ordered = {
    atUserOrder: [
      { hashUid: 'u1', nickname: '甲', channelNickname: '老甲' },
      { hashUid: 'u2', nickname: '乙', channelNickname: '' },
    ],
  }
  const won = form({ lotteryId: '5', lotteryTime: new Date(2024, 0, 2).getTime() }, ordered)
  expect(describeCollectionForm(won, '\n')).toBe(
    '2024年01月02日中奖名单收集\n恭喜以下中奖者：@老甲@乙\n请在截止日期前点击下方卡片，完成收货地址填写。',
  )
  const asked = form({ lotteryId: 0, title: '报名' }, { atUsers: { 甲: 'u1' } })
  expect(describeCollectionForm(asked, ' ')).toBe('报名  @甲 ')
  expect(getAtText(form({}, {}))).toBe('')
})

test('an endless text is cut into chunks, but no emoji in two', () => {
  const value = `a${'😀'.repeat(5000)}`
  const chunks = toChunks([{ type: 'text', value }])
  const values = chunks.flat().map((part) => (part.type === 'text' ? part.value : ''))
  expect(values.join('')).toBe(value)
  expect(values.every((piece) => piece.length <= 4000 && !/[\uD800-\uDBFF]$/.test(piece))).toBe(
    true,
  )
})
