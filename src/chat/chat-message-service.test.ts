import { expect, test } from 'vitest'
import { CommonServices } from '../channels/common-services'
import { type IMRecord, toChatListMessage } from '../messages/chat-list-message'
import { getSingleInstance } from '../services/service-look-up'
import { createStore } from '../start/create-store'
import { chatMessageService } from './chat-message-service'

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
