import { afterEach, expect, test, vi } from 'vitest'
import { IPC_EVENT } from '#common/ipc/general'
import { call } from './host-link'

afterEach(() => vi.unstubAllGlobals())

test('a call completes with the value, or fails with the words of the handler alone', async () => {
  const invoke = vi.fn()
  vi.stubGlobal('hostChannel', { invoke })

  invoke.mockResolvedValue({ ok: true, value: ['x64', '64'] })
  expect(await call(IPC_EVENT.GET_OS_ARCH)).toEqual(['x64', '64'])

  invoke.mockResolvedValue({ ok: false, message: 'The picture is broken' })
  await expect(call(IPC_EVENT.GET_OS_ARCH)).rejects.toThrow(/^The picture is broken$/)
})
