import { Fragment, type Node } from 'prosemirror-model'
import { expect, test } from 'vitest'
import { MSG_AT_ALL, MSG_AT_IDENTITY_GROUP } from '#common/engines/im-records'
import { toChatListMessage } from '../../messages/chat-list-message'
import { parseText } from '../../messages/text/parse-text'
import { EMOJI_CODES } from '../../text/emojis'
import { type MentionChip, schema, toChip, toContent } from './content'
import { getEditorValue } from './editor-value'

type Piece = string | Partial<MentionChip>

function write(...pieces: Piece[]): Node {
  const content = pieces.reduce<Fragment>(
    (text, piece) => text.append(typeof piece === 'string' ? toContent(piece) : toChip(piece)),
    Fragment.empty,
  )
  return schema.node('doc', null, content)
}

const sentFor = (...pieces: Piece[]) => getEditorValue(write(...pieces), { channelNickname: '' })

test('a text without chips says nothing of itself', () => {
  expect(sentFor('[赞]\n好')).toEqual({
    type: 1,
    payload: { text: '[赞]\n好' },
    customData: { atUserSource: 1 },
  })
})

test('people, everybody, identity groups and rooms are named in order', () => {
  const group = `${MSG_AT_IDENTITY_GROUP}7`
  const value = sentFor(
    'a@b\n',
    { id: 'u1', name: '甲@&amp;', channelNickname: '老甲' },
    { id: MSG_AT_ALL, name: '全体成员' },
    { id: group, name: '管理员', linktype: '6' },
    { prefix: '#', id: '8', name: '约@局', fid: '5', linktype: '1' },
    { id: 'u1', name: '甲@&amp;' },
  )
  const entry = { channelNickname: '' }
  expect(value).toEqual({
    type: 10001,
    payload: {
      text: 'a@b\n@老甲 @全体成员 @管理员 #约@局 @甲@& ',
      atUserList: ['u1', MSG_AT_ALL, group, 'u1'],
    },
    customData: {
      atUserSource: 1,
      atUsers: { '甲@&': 'u1', 全体成员: MSG_AT_ALL, 管理员: group },
      atUserOrder: [
        { atType: 1, atIndex: 2, hashUid: 'u1', nickname: '甲@&', channelNickname: '老甲' },
        { ...entry, atType: 2, atIndex: 3, hashUid: MSG_AT_ALL, nickname: '全体成员' },
        {
          ...entry,
          atType: 3,
          atIndex: 4,
          hashUid: MSG_AT_ALL,
          nickname: '管理员',
          identityId: '7',
        },
        { ...entry, atType: 1, atIndex: 5, hashUid: 'u1', nickname: '甲@&' },
      ],
      linkTargetTopic: [{ firstChannelId: '5', secondChannelId: '8', name: '约@局', type: '1' }],
    },
  })
  const read = parseText(value.payload.text, value.customData, {
    emojis: EMOJI_CODES,
    liveRoomKey: () => '',
  })
  expect(read.filter(({ type }) => type === '@' || type === '#')).toMatchObject([
    { value: '@老甲 ', uHashId: 'u1' },
    { value: '@全体成员 ' },
    { value: '@管理员 ' },
    { value: '#约@局 ', key: '8' },
    { value: '@甲@& ', uHashId: 'u1' },
  ])
})

test('an answer quotes its message', () => {
  const message = toChatListMessage({
    ID: 'm1',
    sequence: 9,
    nick: '甲',
    type: 'TIMImageElem',
    payload: {},
  })
  const { customData } = getEditorValue(write('好'), { message, channelNickname: '老甲' })
  expect(customData.messageReply).toEqual({
    msgId: 'm1',
    summary: '[图片]',
    nickName: '甲',
    channelNickname: '老甲',
    msgType: 3,
    seq: 9,
  })
})
