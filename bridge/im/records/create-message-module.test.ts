import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { MSG_AT_ALL } from '#common/engines/im-records'
import { CreateMessageModule } from './create-message-module'
import type { MessageJsSdk } from './message-js-sdk'
import type { MessageRequest } from './message-request'

const user = new CreateMessageModule('hash-1')
const topic = { to: 'topic-7', conversationType: 'GROUP' }

beforeAll(() => void vi.stubGlobal('hostChannel', { environment: { config: {} } }))
afterAll(() => vi.unstubAllGlobals())

test("a topic's text mentions whom its payload names", () => {
  const payload = { text: '大家好', atUserList: [MSG_AT_ALL, 'hash-2'] }
  const message = user.createTextMessage({ ...topic, payload })
  expect(message).toMatchObject({
    type: 'TIMTextElem',
    payload,
    conversationID: 'GROUPtopic-7',
    status: 'unSend',
    from: 'hash-1',
    senderTinyID: 'hash-1',
    priority: 'Normal',
    protocol: 'JSON',
    sequence: 0,
    atUserList: payload.atUserList,
    _groupAtInfoList: [{ groupAtAllFlag: 1 }, { groupAtAllFlag: 0, groupAtUserID: 'hash-2' }],
  })
  expect(message.ID).toMatch(/^hash-1_\d{10}_\d{1,8}$/)
  expect(message.clientSequence).toBeGreaterThan(0)
})

test.each<[Partial<MessageRequest>, Partial<MessageJsSdk>]>([
  [{ ID: 'kept' }, { ID: 'kept' }],
  [{ conversationType: undefined }, { conversationType: 'C2C', conversationID: 'C2Ctopic-7' }],
  [{ priority: 3 }, { priority: 'Low' }],
  [{ priority: 'Lowest' }, { priority: 'Lowest' }],
  [{ priority: 9 }, { priority: 'Normal' }],
  [{ priority: 'Urgent' }, { priority: 'Normal' }],
  [{ from: 'hash-2' }, { from: 'hash-2', status: 'success' }],
  [{ from: '@TIM#SYSTEM' }, { senderTinyID: '144115198244471703' }],
])('%o makes a message with %o', (request, expected) => {
  expect(user.createTextMessage({ ...topic, ...request, payload: '你好' })).toMatchObject(expected)
})

test('an outgoing picture shows in the payload what its upload fills in', () => {
  const file = new File(['picture'], 'a.png')
  const message = user.createImageMessage({ ...topic, payload: { file } })
  const held = user.createImageMessage({ ...topic, payload: { file: { files: [file] } } })
  expect(held.payload?.file).toEqual(message.payload?.file)
  expect(message.isSendable()).toBe(false)
  message.payload?.imageInfoArray?.[0].update({ url: 'https://pictures.test/a', size: 7 })
  expect(message.isSendable()).toBe(true)
})

test('an outgoing video plays from its file until it is uploaded', () => {
  const file = new File(['video'], 'a.mp4')
  const message = user.createVideoMessage({ ...topic, payload: { file } })
  expect(message.payload).toMatchObject({
    file,
    videoSize: 5,
    videoUrl: expect.stringMatching(/^blob:/),
    videoUUID: expect.stringMatching(/^hash-1-[0-9a-zA-Z]{32}$/),
  })
  expect(message.isSendable()).toBe(true)
})

test('a tip about members shows the first of them, any other its operator', () => {
  const operatorInfo = { userID: 'hash-2', nick: '频道主' }
  const memberInfoList = [{ userID: 'hash-3', nick: '新人' }]
  const tip = (content: object) => {
    const message = user.createTextMessage({ ...topic, nick: '我', payload: '' })
    message.clearElement()
    message.setElement({ type: 'TIMGroupTipElem', content })
    return message
  }
  const entry = tip({ operationType: 1, operatorID: 'hash-2', operatorInfo, memberInfoList })
  expect(entry.nick).toBe('新人')
  expect(entry.payload).toMatchObject({ userIDList: ['hash-2'], memberList: memberInfoList })
  expect(tip({ operationType: 2, operatorInfo, memberInfoList }).nick).toBe('我')
  expect(tip({ operationType: 6, operatorInfo }).nick).toBe('频道主')
})
