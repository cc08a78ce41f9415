import { afterEach, expect, test, vi } from 'vitest'
import { IPC_EVENT } from '#common/ipc/general'
import { messageNotification } from './notices'

const notice = { group: 'chat', title: 'Title', body: 'Body' }

function preparePage(platform: string, permission = 'granted') {
  const invoke = vi.fn(async () => ({ ok: true, value: false }))
  const shown: { onclick(): void; onclose(): void }[] = []
  class PageNotice {
    static requestPermission = async () => permission
    constructor() {
      shown.push(this as never)
    }
  }
  vi.stubGlobal('hostChannel', { environment: { platform }, invoke })
  vi.stubGlobal('Notification', PageNotice)
  return { invoke, shown }
}

afterEach(() => vi.unstubAllGlobals())

test('Windows leaves the notice to the host', async () => {
  const { invoke, shown } = preparePage('windows')
  expect(await messageNotification(notice)).toBe(false)
  expect(invoke).toHaveBeenCalledWith(IPC_EVENT.MESSAGE_NOTIFICATION, notice)
  expect(shown).toHaveLength(0)
})

test('a click on a page notice brings the main window forward, also when that fails', async () => {
  const { invoke, shown } = preparePage('linux')
  invoke.mockRejectedValue(new Error('No main window'))
  const outcome = messageNotification(notice)
  await vi.waitFor(() => expect(shown).toHaveLength(1))
  shown[0]?.onclick()
  shown[0]?.onclose()
  expect(await outcome).toBe('click')
  expect(invoke).toHaveBeenCalledExactlyOnceWith(IPC_EVENT.MESSAGE_NOTIFICATION_CLICK)
})

test('nothing is shown without permission', async () => {
  const { shown } = preparePage('mac', 'denied')
  expect(await messageNotification(notice)).toBe('dismiss')
  expect(shown).toHaveLength(0)
})
