import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { NativeIMMessage } from '#common/engines/im-records'
import { fromTopicMessage, MessageCppBack, type MessageSource } from './message-cpp-back'

const bytes = (text: string) => new TextEncoder().encode(text)

beforeEach(() => {
  vi.stubGlobal('hostChannel', { environment: { config: {} } })
  vi.useFakeTimers({ now: new Date(2026, 0, 1, 9, 5, 7) })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test("the engine's message reads as one of the web client", () => {
  const record: NativeIMMessage = {
    msgID: 9007199254740993n,
    seq: 12n,
    random: 9007199254740995n,
    sender: 'hash-1',
    nickName: '小明',
    faceURL: 'https://pictures.test/a',
    timestamp: 1_999n,
    clientTs: 2_000n,
    priority: 3,
    status: 2,
    groupID: 'group-topic',
    groupAtUserList: ['hash-2'],
    cloudCustomData: bytes('{"标签":1}'),
    elemList: [
      { elemType: 4 },
      { elemType: 1, text: '你好' },
      { elemType: 8, index: 1, data: bytes('{}') },
    ],
  }
  const message = fromTopicMessage(record)
  expect(message).toMatchObject({
    ID: '9007199254740993',
    type: 'TIMTextElem',
    payload: { text: '你好', atUserList: ['hash-2'] },
    conversationID: 'GROUPgroup-topic',
    conversationType: 'GROUP',
    to: 'group-topic',
    from: 'hash-1',
    time: 1,
    status: 'success',
    priority: 'Low',
    nick: '小明',
    avatar: 'https://pictures.test/a',
    cloudCustomData: '{"标签":1}',
    sequence: 12,
    clientSequence: 12,
    random: '9007199254740995',
    clientTime: 2,
    isRevoked: false,
  })
  expect(message.elements.map(({ type }) => type)).toEqual(['TIMTextElem', 'TIMFaceElem'])
})

test.each<[MessageSource, Partial<MessageCppBack>]>([
  [{}, { ID: 0, to: '', conversationID: 'GROUP', sequence: undefined, clientSequence: 0 }],
  [{ timestamp: 0n }, { time: new Date(2026, 0, 1, 9, 5, 7).getTime() / 1000 }],
  [{ status: 3 }, { status: 'fail', isRevoked: false }],
  [{ status: 6 }, { status: 6, isRevoked: true }],
  [
    { status: 2, isPlaceMessage: 2 },
    { status: 'success', isRevoked: true },
  ],
  [{ conversationType: 0 }, { conversationType: 'Invalue' }],
  [{ conversationType: 3 }, { conversationType: '@TIM#SYSTEM' }],
  [{ elemList: [{ elemType: 4 }] }, { type: undefined, payload: undefined }],
])('%o becomes %o', (source, expected) => {
  expect(new MessageCppBack(source)).toMatchObject(expected)
})

test("messages without a place are numbered by their sender's clock", () => {
  const numbers = ['hash-3', 'hash-3', 'hash-4'].map(
    (sender) => new MessageCppBack({ sender }).clientSequence,
  )
  expect(numbers).toEqual([390507, 390508, 390507])
  vi.setSystemTime(new Date(2026, 0, 1, 14, 30, 0))
  expect(new MessageCppBack({ sender: 'hash-5' }).clientSequence).toBe(143000)
})
