import { expect, test } from 'vitest'
import { getConversationID } from './ids'
import type { ImMessage } from './im-records'
import { sortReceived } from './received-messages'

const place = (sid: number) => {
  const to = getConversationID(1, sid, false)
  return { to, conversationID: `GROUP${to}`, conversationType: 'GROUP' }
}
const chat = (sid: number, data = '') => ({ ...place(sid), payload: { data } }) as ImMessage
const groupNotice = (operationType: number, userDefinedField = '') =>
  ({
    type: 'TIMGroupSystemNoticeElem',
    conversationType: '@TIM#SYSTEM',
    payload: { operationType, userDefinedField },
  }) as ImMessage
const userNotice = (text: string) =>
  ({ conversationID: 'C2CSYSTEM_1017', conversationType: 'C2C', payload: { text } }) as ImMessage

test('messages come together by sub-channel, in the order of the first ones', () => {
  const [a, b, c] = [chat(7), chat(9), chat(7)]
  expect([...sortReceived([a, b, c]).messages]).toEqual([
    [7, [a, c]],
    [9, [b]],
  ])
})

test.each([
  ['of the group', groupNotice(255, '{"bizType":1203,"data":"{\\"firstChannelId\\":5}"}'), 1203],
  ['of the user', userNotice('{"bizType":1205,"data":{"firstChannelId":"5"}}'), 1205],
])('a notice %s is told with its data', (_kind, record, bizType) => {
  const { notices } = sortReceived([record])
  expect(notices).toMatchObject([{ bizType, data: { firstChannelId: 5 } }])
})

test('a message that is a notice as well tells of no other room than its own', () => {
  const { notices } = sortReceived([chat(7, '{"bizType":1304,"data":{"secondChannelId":9}}')])
  expect(notices).toMatchObject([
    { bizType: 1304, data: { firstChannelId: 1, secondChannelId: 7 } },
  ])
})

test.each([
  ['text that is no notice', userNotice('x')],
  ['a notice without its kind', groupNotice(255, '{"data":{}}')],
  ['an ordinary message', chat(7, '{"bizType":1301,"data":{}}')],
  ['an endless message', chat(7, `{"bizType":1304,"data":"${'x'.repeat(200_000)}"}`)],
  [
    'a member who writes in the form of a notice',
    { ...groupNotice(255, '{"bizType":1203,"data":{"firstChannelId":5}}'), ...place(7) },
  ],
])('%s tells nobody anything', (_kind, record) => {
  expect(sortReceived([record]).notices).toEqual([])
})
