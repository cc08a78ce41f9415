import { expect, test } from 'vitest'
import { EMOJI_CODES } from '../../text/emojis'
import { findLinks, toLinkPattern } from './links'
import { parseText } from './parse-text'
import type { MentionEntry, TextMarks, TextPayloadPart } from './parts'

const room = (name: string, type = '1', secondChannelId = '7') => ({
  firstChannelId: '5',
  secondChannelId,
  name,
  type,
})

const mention = (atIndex: number, nickname: string, channelNickname = ''): MentionEntry => ({
  atType: 1,
  atIndex,
  hashUid: `uid of ${nickname}`,
  nickname,
  channelNickname,
})

function parse(text: string, marks: TextMarks = {}) {
  const parts = parseText(text, marks, { emojis: EMOJI_CODES, liveRoomKey: () => 'live' })
  return findLinks(parts, toLinkPattern(undefined))
}

/** Plain text as it is, everything else as its kind and what it shows. */
const brief = (part: TextPayloadPart) => {
  if (part.type === 'text') return part.value
  if (part.type === 'br') return 'br:'
  return part.type === 'emoji' ? `emoji:${part.key}` : `${part.type}:${part.value}`
}

test.each<[string, TextMarks, string[]]>([
  ['', {}, []],
  ['a\r\nb\n', {}, ['a', 'br:', 'br:', 'b', 'br:']],
  ['[赞][微笑]', {}, ['emoji:[赞]', 'emoji:[微笑]']],
  ['[[赞]] [没有]', {}, ['[', 'emoji:[赞]', '] [没有]']],

  ['去#约局 吧', { linkTargetTopic: [room('约局')] }, ['去', '#:#约局 ', '吧']],
  ['去#约局', { linkTargetTopic: [room('约局')] }, ['去#约局']],
  ['#a.b* #axb* ', { linkTargetTopic: [room('a.b*')] }, ['#:#a.b* ', '#axb* ']],
  ['#a #b ', { linkTargetTopic: [room('a', ''), room('b')] }, ['#a ', '#b ']],

  ['@甲 好', { atUserOrder: [mention(1, '甲')] }, ['@:@甲 ', ' 好']],
  ['@@甲 好', { atUserOrder: [mention(2, '甲')] }, ['@', '@:@甲 ', ' 好']],
  ['a@b @甲', { atUserOrder: [mention(2, '甲')] }, ['a', '@b ', '@:@甲 ']],
  ['@甲@乙', { atUserOrder: [mention(1, '甲甲甲'), mention(2, '乙')] }, ['@:@甲甲甲 ', '@:@乙 ']],
  [
    '@ a@b @甲',
    { atUserOrder: [mention(1, ' a@b'), mention(2, '甲')] },
    ['@:@ a@b ', ' ', '@:@甲 '],
  ],
  ['@[赞]甲 [赞]', { atUserOrder: [mention(1, '[赞]甲')] }, ['@:@[赞]甲 ', ' ', 'emoji:[赞]']],
  ['@老甲 好', { atUserOrder: [mention(1, '甲', '老甲')], atUserSource: 1 }, ['@:@老甲 ', ' 好']],
  ['@甲 好', { atUserOrder: [mention(1, '甲', '老甲')] }, ['@:@老甲 ', ' 好']],
  ['@甲 好', { atUserOrder: [], atUsers: { 甲: '1' } }, ['@甲 好']],
  ['@甲 好 @甲', { atUsers: { 甲: '1' } }, ['@:@甲 ', '好 @甲']],

  ['见https://a.example/x?y。', {}, ['见', 'link:https://a.example/x?y', '。']],
  ['http://a..b http://cd HTTP://e.f', {}, ['http://a..b ', 'link:http://cd', ' ', 'HTTP://e.f']],
  ['http://ab@c', { atUserOrder: [mention(9, '甲')] }, ['link:http://ab', '@c']],
])('%j with %j reads as %j', (text, marks, expected) => {
  expect(parse(text, marks).parts.map(brief)).toEqual(expected)
})

test('anchors lead to their rooms in order, and to live rooms outside', () => {
  const linkTargetTopic = [room('a', '1', '7'), room('a', '6', '8')]
  expect(parse('#a #a ', { linkTargetTopic }).parts).toEqual([
    { type: '#', value: '#a ', key: '7', link: '/channel/5/7', target: '_self' },
    { type: '#', value: '#a ', key: '8', link: '/live', target: '_blank' },
  ])
})

test('of each piece of text the first link is listed', () => {
  expect(parse('http://a.b http://c.d\nHTTP://e.f').firstLinks).toEqual([
    'http://a.b',
    'HTTP://e.f',
  ])
})

test.each(['[', '@', '#', '\n', '[赞]', '@a ', '#a ', 'http://', '[a'])(
  'a text of nothing but %j is read in a moment',
  (piece) => {
    const names = Array.from({ length: 300 }, (_, index) => `${piece}`.repeat(20) + index)
    const marks = {
      linkTargetTopic: names.map((name) => room(name)),
      atUserOrder: piece === '@a ' ? undefined : [mention(5, '@'.repeat(1000))],
      atUsers: Object.fromEntries(names.map((name) => [name, '1'])),
    } as TextMarks
    const start = performance.now()
    parse(piece.repeat(200_000), marks)
    expect(performance.now() - start).toBeLessThan(8000)
  },
)
