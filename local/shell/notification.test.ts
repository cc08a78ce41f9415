import { beforeEach, expect, test, vi } from 'vitest'
import { Notification, shownNotifications } from './notification.ts'

beforeEach(() => {
  vi.stubEnv('ZV_SHELL_CONTROL', 'test')
})

function watch(notification: Notification): string[] {
  const events: string[] = []
  for (const name of ['show', 'click', 'close']) notification.on(name, () => events.push(name))
  return events
}

test('a shown notice can be clicked once and is gone then', async () => {
  const notification = new Notification({ title: '新消息', body: '在吗' })
  notification.show()
  const events = watch(notification)
  await vi.waitFor(() => expect(events).toEqual(['show']))
  const [shown] = shownNotifications
  expect(shown?.notification).toBe(notification)
  shown?.click()
  expect(events).toEqual(['show', 'click', 'close'])
  expect(shownNotifications).toEqual([])
  expect(() => shown?.click()).toThrow('not shown any more')
})

test('showing again replaces the notice, closing tells once, and a hidden one closes silently', async () => {
  const notification = new Notification({ title: 'a' })
  const events = watch(notification)
  notification.close()
  notification.show()
  notification.show()
  expect(shownNotifications).toHaveLength(1)
  notification.close()
  notification.close()
  await vi.waitFor(() => expect(events).toEqual(['show', 'show', 'close']))
})
