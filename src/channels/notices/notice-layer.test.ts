import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { SystemNotice } from '../../im/im-observables'
import { LatestStream } from '../../services/latest-stream'
import { NoticeLayer } from './notice-layer'
import type { NoticeActions, NoticeRule } from './notice-rules'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

const OPEN = 1

function follow(rule: Partial<NoticeRule>) {
  const notices = new LatestStream<SystemNotice>()
  const act = vi.fn()
  const start = () =>
    new NoticeLayer([{ type: 1101, act, ...rule }], {
      noticesOf: () => notices,
      actions: {} as NoticeActions,
      isAbout: ({ firstChannelId }) => firstChannelId === OPEN,
    })
  return { notices, act, start }
}

test('clients wait, each for another while, and ask once for all notices of a kind', () => {
  const { notices, act, start } = follow({ about: 'open', delayed: true })
  start()
  for (let count = 0; count < 3; count++) {
    notices.next({ firstChannelId: OPEN })
    vi.advanceTimersByTime(999)
  }
  expect(act).not.toHaveBeenCalled()
  vi.advanceTimersByTime(10_001)
  expect(act).toHaveBeenCalledOnce()
})

test('nothing happens for other channels, nor once the channel has been left', () => {
  const { notices, act, start } = follow({ about: 'open', delayed: true })
  const layer = start()
  notices.next({ firstChannelId: 2 })
  vi.runAllTimers()
  notices.next({ firstChannelId: OPEN })
  layer.end()
  vi.runAllTimers()
  expect(act).not.toHaveBeenCalled()
})

test('a notice is acted on once, however often its channel opens', () => {
  const { notices, act, start } = follow({})
  start().end()
  notices.next({ firstChannelId: OPEN })
  start().end()
  const layer = start()
  notices.next({ firstChannelId: OPEN })
  layer.end()
  expect(act).toHaveBeenCalledOnce()
})
