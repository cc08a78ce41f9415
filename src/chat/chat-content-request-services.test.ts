import { expect, test, vi } from 'vitest'
import { createStore } from '../start/create-store'
import { userHttp } from '../webapi/http'
import { requestServices } from './chat-content-request-services'
import { chatMessageService } from './chat-message-service'

const noAnswer = vi.hoisted(() => async () => undefined)
vi.mock('../webapi/http', () => ({
  http: { get: noAnswer },
  userHttp: { get: vi.fn(noAnswer) },
}))
vi.mock('../im/tim-services', () => ({
  TimServices: class {
    getMessageListByCIDWithLogin(_room: object, onPage: (page: object) => void) {
      onPage({ messageList: [{ ID: '1', sequence: 1, type: 'TIMTextElem', payload: {} }] })
    }
  },
}))

vi.stubGlobal('window', new EventTarget())

createStore()

test('reactions that could not be had are asked for again until the room is left', async () => {
  vi.useFakeTimers()
  requestServices.updateCID(1, 2)
  await requestServices.getLatestMessageList()
  await vi.advanceTimersByTimeAsync(60_000)
  const requests = vi.mocked(userHttp.get).mock.calls.length
  expect(requests).toBeGreaterThan(2)
  chatMessageService.dispatchEvent({ type: 'enter' })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(userHttp.get).toHaveBeenCalledTimes(requests)
  vi.useRealTimers()
})
