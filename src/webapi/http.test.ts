import { expect, test, vi } from 'vitest'
import { mergeConfiguration } from '#common/config/merge'
import { http } from './http'
import { needSignIn } from './need-sign-in'

test('one sign-in window serves all calls that need a sign-in', async () => {
  const showLogin = vi.fn()
  const environment = { config: mergeConfiguration({ system: 'linux' }), version: '1.6.4' }
  vi.stubGlobal('hostChannel', { environment })
  vi.stubGlobal('login', { getToken: async () => 'token', getJwtToken: () => '', showLogin })
  vi.stubGlobal('api', { getDeviceId: () => 'device', generateAuth: () => ({}) })
  vi.stubGlobal('fetch', async () => Response.json({ error: 902 }))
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
    expect(showLogin).toHaveBeenCalledTimes(2)
  })

  await needSignIn('token of an earlier sign-in')
  expect(showLogin).toHaveBeenCalledTimes(2)
})
