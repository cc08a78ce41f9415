import { expect, test, vi } from 'vitest'
import { StreamServices } from './streams'

test('a stream keeps the kind it was made with', () => {
  const streams = new StreamServices()
  streams.getStream('LIST_READY_DONE', 1).next()
  streams.getStream('SEND_A_MESSAGE').next()
  const late = { listReady: vi.fn(), sent: vi.fn() }
  streams.subscribe('LIST_READY_DONE', late.listReady)
  streams.subscribe('SEND_A_MESSAGE', late.sent, { replay: 1 })
  expect(late.listReady).toHaveBeenCalledTimes(1)
  expect(late.sent).not.toHaveBeenCalled()

  streams.getStream('SEND_A_MESSAGE').next()
  expect(late.sent).toHaveBeenCalledTimes(1)
})

test('an ended stream reaches nobody, its name can be used again', () => {
  const streams = new StreamServices()
  const before = vi.fn()
  const others = vi.fn()
  streams.subscribe('REVOKE_MESSAGE_SUB-7', before)
  streams.subscribe('REVOKE_MESSAGE_SUB-8', others)
  const kept = streams.getStream('REVOKE_MESSAGE_SUB-7')
  streams.unsubscribe('REVOKE_MESSAGE_SUB-7')

  const after = vi.fn()
  streams.subscribe('REVOKE_MESSAGE_SUB-7', after)
  kept.next()
  streams.getStream('REVOKE_MESSAGE_SUB-7').next()
  streams.getStream('REVOKE_MESSAGE_SUB-8').next()
  expect([before, after, others].map((handler) => handler.mock.calls.length)).toEqual([0, 1, 1])

  streams.unsubscribe()
  streams.getStream('REVOKE_MESSAGE_SUB-8').next()
  expect(others).toHaveBeenCalledTimes(1)
})
