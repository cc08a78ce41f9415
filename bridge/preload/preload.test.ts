import { EventEmitter } from 'node:events'
import { afterAll, expect, test, vi } from 'vitest'
import { mergeConfiguration } from '#common/config/merge'
import { IPC_EVENT } from '#common/ipc/general'
import { IPC_BASE_WINDOW, MAIN_WINDOW_EVENT, PRESSED } from '#common/ipc/window'
import { toWindowArgument } from '#common/window-environment'
import type { HostChannel } from './host-channel'

const host = Object.assign(new EventEmitter(), { send: vi.fn(), invoke: vi.fn() })
const published: Record<string, unknown> = {}
vi.mock('electron', () => ({
  ipcRenderer: host,
  contextBridge: {
    exposeInMainWorld: (name: string, value: unknown) => {
      published[name] = value
    },
  },
}))

const listeners = new Map<string, (event: object) => void>()
vi.stubGlobal('addEventListener', (name: string, listener: () => void) =>
  listeners.set(name, listener),
)
afterAll(() => {
  vi.unstubAllGlobals()
  Reflect.deleteProperty(process, 'isMainFrame')
})

test('a frame gets nothing, and the host hears of each press there, but not which', async () => {
  Object.assign(process, { isMainFrame: false })
  await import('./preload')
  expect(published).toEqual({})
  for (const [name, isTrusted, timeStamp, repeat] of [
    ['pointerdown', true, 1],
    ['mousedown', true, 1],
    ['keydown', true, 2],
    ['keydown', false, 3],
    ['keydown', true, 4, true],
  ] as const) {
    listeners.get(name)?.({ isTrusted, timeStamp, repeat, key: 'a' })
  }
  expect(host.send.mock.calls).toEqual([[PRESSED], [PRESSED]])
  host.send.mockClear()
  vi.resetModules()
})

test('a page gets the listed channels, without anything that reaches further', async () => {
  const window = { name: 'loginBox', initialParams: { name: '频道' }, isUnmountOnHide: true }
  const config = mergeConfiguration({ system: 'linux' })
  const environment = { window, platform: 'linux', version: '1.6.4', config } as const
  process.argv.push(toWindowArgument(environment))
  Object.assign(process, { isMainFrame: true })
  await import('./preload')
  process.argv.pop()
  expect(Object.keys(published)).toEqual(['hostChannel'])
  const hostChannel = published.hostChannel as HostChannel
  expect(hostChannel.environment).toEqual(environment)

  const untyped = hostChannel as unknown as Record<string, (...values: unknown[]) => unknown>
  const unlisted = 'ELECTRON_INTERNAL'
  expect(() => untyped.on?.(unlisted, () => {})).toThrow('no host channel')
  expect(() => untyped.send?.(unlisted)).toThrow('no host channel')
  await expect(untyped.invoke?.(unlisted)).rejects.toThrow('no host channel')
  expect(host.send).not.toHaveBeenCalled()
  expect(host.invoke).not.toHaveBeenCalled()

  hostChannel.invoke(IPC_EVENT.GET_OS_ARCH)
  expect(host.invoke).toHaveBeenCalledWith(IPC_EVENT.GET_OS_ARCH)

  const listener = vi.fn()
  const stop = hostChannel.on(IPC_BASE_WINDOW.OnCloseOrHide, listener)
  host.emit(IPC_BASE_WINDOW.OnCloseOrHide, { sender: host }, false)
  stop()
  host.emit(IPC_BASE_WINDOW.OnCloseOrHide, { sender: host }, true)
  expect(listener).toHaveBeenCalledExactlyOnceWith({}, false)
})

test('what the window told before the page listened arrives in order, and once', async () => {
  const hostChannel = published.hostChannel as HostChannel
  const { SHOWN, FOCUSED, BLURRED } = MAIN_WINDOW_EVENT
  for (const channel of [SHOWN, FOCUSED, BLURRED]) host.emit(channel, { sender: host }, true)

  const heard: string[] = []
  for (const channel of [BLURRED, FOCUSED, SHOWN]) {
    hostChannel.on(channel, () => heard.push(channel))
  }
  await Promise.resolve()
  expect(heard).toEqual([SHOWN, FOCUSED, BLURRED])

  host.emit(SHOWN, { sender: host }, true)
  hostChannel.on(SHOWN, () => heard.push('late'))
  await Promise.resolve()
  expect(heard).toEqual([SHOWN, FOCUSED, BLURRED, SHOWN])
})
