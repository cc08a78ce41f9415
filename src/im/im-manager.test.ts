import { beforeEach, expect, test, vi } from 'vitest'
import { getGroupID } from './ids'
import { IMManager } from './im-manager'
import type { IMLoginParams } from './im-proxy'

class Client {
  #listeners: [name: string, listener: (event: unknown) => void][] = []
  on = (...entry: [name: string, listener: (event: unknown) => void]) => this.#listeners.push(entry)
  emit(name: string, event?: unknown) {
    for (const [heard, listener] of this.#listeners) if (heard === name) listener(event)
  }

  login = vi.fn(async (): Promise<unknown> => 'succes')
  clearSdk = vi.fn(async () => {})
  logout = vi.fn(async () => {})
}

const user = { userID: '1', userHashID: 'hash', shortToken: 'token' } as IMLoginParams
let [native, web]: Client[] = []
let tim: IMManager

beforeEach(() => {
  vi.stubGlobal('window', new EventTarget())
  native = new Client()
  web = new Client()
  vi.stubGlobal('pzim', { create: () => native })
  vi.stubGlobal('createWebChat', async () => web)
  tim = new IMManager()
})

test('a channel keeps its way, also while the user is in another', () => {
  tim.setChannelInfo({ extFirstChannelId: 5, imType: 2 })
  tim.setChannelInfo({ extFirstChannelId: 6 })
  tim.setChannelInfo({ extFirstChannelId: '7', imType: 1 })
  tim.setChannelInfo({})
  const ways = [5, 6, 7, 8].map((fid) => tim.getIM(getGroupID(fid)).imType)
  expect(ways).toEqual(['tim', 'tim', 'zim', 'zim'])
})

test('a web client without an answer holds up neither the sign-in nor other channels', async () => {
  web?.login.mockReturnValue(new Promise(() => {}))
  tim.setChannelInfo({ extFirstChannelId: 5, imType: 2 })
  const request = vi.fn(async () => 'reply')
  const waiting = tim.getIM(getGroupID(5)).safeRequest(request)
  await tim.login(user)
  expect(await tim.getIM(getGroupID(6)).safeRequest(async () => 'reply')).toBe('reply')
  expect(request).not.toHaveBeenCalled()
  web?.emit('sdkStateReady', { name: 'sdkStateReady' })
  expect(await waiting).toBe('reply')
})

test('the chat is lost only once neither way is ready', async () => {
  const onLost = vi.fn()
  tim.on('sdkStateNotReady', onLost)
  await tim.login(user)
  await vi.waitFor(() => expect(web?.login).toHaveBeenCalled())
  web?.emit('sdkStateNotReady', { name: 'sdkStateNotReady' })
  expect(onLost).not.toHaveBeenCalled()
  native?.login.mockResolvedValueOnce('success')
  await expect(tim.login(user)).rejects.toBe('success')
  expect(onLost).toHaveBeenCalledOnce()
})
