import { NEVER } from 'rxjs'
import { expect, test, vi } from 'vitest'
import { myMessageHintSlice } from '../../channels/rooms/my-message-hints'
import { getSingleInstance } from '../../services/service-look-up'
import { createStore } from '../../start/create-store'
import { chatMessageService } from '../chat-message-service'
import { AnchorServices } from './anchor-services'

vi.mock('../../analytics/stream-dots', () => ({ zvsub2() {} }))
vi.mock('../../im/tim-services', () => ({
  TimServices: class {
    getMessageListHopping = () => NEVER
  },
}))

test('a mention is told of until the jump to it has got an answer', () => {
  vi.useFakeTimers()
  const { store } = createStore()
  const hint = () => store.getState().user.myMessageHint.entities[2]
  store.dispatch(myMessageHintSlice.actions.upsertMyMesssageHint({ id: 2, atMeMessageSeq: 5 }))
  for (const [type, left] of [
    ['failed', 5],
    ['page', 0],
  ] as const) {
    getSingleInstance(AnchorServices).jumpTo(2, 'atMe')
    const load = chatMessageService.room.loads.jump?.id ?? 0
    chatMessageService.dispatchEvent({ type, load, messages: [] })
    vi.advanceTimersByTime(1000)
    expect(hint()?.atMeMessageSeq).toBe(left)
  }
  vi.useRealTimers()
})
