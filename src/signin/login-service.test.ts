import { expect, test, vi } from 'vitest'
import { createStore } from '../start/create-store'
import { LoginService } from './login-service'

test('a last message leaves before its user does, unless that takes long', async () => {
  vi.useFakeTimers()
  createStore()
  const logout = vi.fn(async () => {})
  vi.stubGlobal('login', { logout })
  const service = new LoginService()
  const after = (milliseconds: number) =>
    new Promise<void>((resolve) => setTimeout(resolve, milliseconds))

  service.finishBeforeLogout(after(200))
  service.logout()
  await vi.advanceTimersByTimeAsync(199)
  expect(logout).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(logout).toHaveBeenCalledOnce()

  service.finishBeforeLogout(after(60_000))
  service.logout()
  await vi.advanceTimersByTimeAsync(1000)
  expect(logout).toHaveBeenCalledTimes(2)
})
