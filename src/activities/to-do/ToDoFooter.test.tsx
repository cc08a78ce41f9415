/*
 * Checks that the footer takes the time left from the server's clock, which is replaced by a fixed
 * one.
 */
import { renderToString } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { ToDoFooter } from './ToDoFooter'

vi.mock('../../channels/common-services', () => ({
  CommonServices: class {
    /**
     * In milliseconds, while `endTime` is in seconds: 15 - 10 leaves 5.
     */
    serverNow = () => 10_000
  },
}))

test('a to-do lasts as long as the server says, whatever the time is on this computer', () => {
  const detail = { status: 0, userStatus: 1, endTime: 15, seqId: 1 }
  const footer = (
    <ToDoFooter
      {...{ detail, manages: false, isConfirming: false }}
      confirm={() => {}}
      end={() => {}}
    />
  )
  expect(renderToString(footer)).toContain('5秒')
})
