import { expect, test, vi } from 'vitest'
import { CommonServices } from '../channels/common-services'
import { type IMRecord, toChatListMessage } from '../messages/chat-list-message'
import { getSingleInstance } from '../services/service-look-up'
import { createStore } from '../start/create-store'
import { requestServices } from './chat-content-request-services'
import { ChatContentServices } from './chat-content-services'
import { chatMessageService } from './chat-message-service'

vi.mock('../analytics/stream-dots', () => ({ zvsub2() {} }))
vi.mock('../webapi/http', () => ({ http: { get: async () => undefined } }))
vi.mock('../im/tim-services', () => ({
  TimServices: class {
    getMessageListByCIDWithLogin(_room: object, onPage: (page: object) => void) {
      onPage({ messageList: [] })
    }
  },
}))

test("what a sender says of his name is not taken for the server's word", () => {
  createStore()
  const learnFrom = (record: IMRecord) => {
    const message = toChatListMessage({ from: 'xia', nick: '小夏', ...record })
    chatMessageService.setCacheUserInfoBySeq([message])
    return getSingleInstance(CommonServices).getMemberInfo('xia')?.channelNickname
  }
  const senderCustomInfo = { channelNickname: '林间小鹿' }
  const recall = { recallOperatorId: 'xia', recallOperatorGroupName: '林间小鹿' }
  for (const data of [{ senderCustomInfo }, { recall }]) {
    expect(learnFrom({ time: 1, cloudCustomData: JSON.stringify(data) })).toBeUndefined()
  }
  expect(learnFrom({ time: 2, senderCustomInfo: JSON.stringify(senderCustomInfo) })).toBe(
    '林间小鹿',
  )
})

test('whoever writes keeps his own name beside the one that he has in the channel', async () => {
  createStore()
  const members = getSingleInstance(CommonServices)
  members.updateUserProp({ hashUid: 'ye', nick: '小叶', channelNickname: '叶子' })
  await requestServices.getLatestMessageList()
  const draft = {
    ID: 'draft',
    from: 'ye',
    nick: '小叶',
    time: Date.now(),
    status: 'unSend',
  } as const
  getSingleInstance(ChatContentServices).addOneMessageToList(draft)
  expect(members.getMemberInfo('ye')).toMatchObject({ nick: '小叶', channelNickname: '叶子' })
})
