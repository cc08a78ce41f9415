import { expect, test, vi } from 'vitest'
import { mergeConfiguration } from '#common/config/merge'
import { http } from './http'
import { needSignIn } from './need-sign-in'

/** A page whose every call is answered that it needs a sign-in. */
function refuse(loginBridge: object) {
  const environment = { config: mergeConfiguration({ system: 'linux' }), version: '1.6.4' }
  vi.stubGlobal('hostChannel', { environment })
  vi.stubGlobal('login', { getJwtToken: () => '', ...loginBridge })
  vi.stubGlobal('api', { getDeviceId: () => 'device', generateAuth: () => ({}) })
  vi.stubGlobal('fetch', async () => Response.json({ error: 902 }))
}

test('one sign-in window serves all calls that need a sign-in', async () => {
  const showLogin = vi.fn()
  refuse({ getToken: async () => '', showLogin })
  let close = () => {}
  showLogin.mockReturnValueOnce(
    new Promise<void>((resolve) => {
      close = resolve
    }),
  )

  await Promise.all([http.get('/a'), http.get('/b')])
  await http.get('/a')
  expect(showLogin).toHaveBeenCalledOnce()
  close()
  await vi.waitFor(async () => {
    await http.get('/a')
    expect(showLogin.mock.calls.length).toBeGreaterThan(1)
  })
})

test('a refused token is renewed first, and its user asked only where that can not help', async () => {
  const showLogin = vi.fn()
  let record = { token: 'old', isRenewable: true }
  const refreshTokenOnce = vi.fn(async () => record)
  refuse({ getToken: async () => record.token, refreshTokenOnce, showLogin })

  await needSignIn('token of an earlier sign-in')
  expect(refreshTokenOnce).not.toHaveBeenCalled()
  // The passport gives no answer.
  await needSignIn('old')
  expect(showLogin).not.toHaveBeenCalled()
  refreshTokenOnce.mockImplementationOnce(async () => {
    record = { ...record, token: 'new' }
    return record
  })
  await needSignIn('old')
  expect(showLogin).not.toHaveBeenCalled()
  await needSignIn('new')
  expect(showLogin).toHaveBeenCalledOnce()
  expect(refreshTokenOnce).toHaveBeenCalledTimes(2)
})
