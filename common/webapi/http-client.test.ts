import { expect, test, vi } from 'vitest'
import { mergeConfiguration } from '../config/merge'
import { createHttpClient } from './http-client'

const environment = { config: mergeConfiguration({ system: 'linux' }), version: '1.6.4' }

test('the signature covers the body with its token', async () => {
  const send = vi.fn<typeof fetch>(async () => Response.json({ data: [1] }))
  vi.stubGlobal('fetch', send)
  const hooks = {
    getToken: async () => 't',
    generateAuth: async (input: object) => ({ aid: 'a', time: 7, auth: JSON.stringify(input) }),
  }
  const http = createHttpClient(() => environment, {}, hooks)
  const reply = await http.post('/a/b', { x: 1, y: null }, { tokenInBody: true })
  expect(reply).toMatchObject({ error: 0, data: [1] })
  const headers = new Headers(send.mock.calls[0]?.[1]?.headers)
  expect(JSON.parse(headers.get('auth') ?? '')).toMatchObject({
    path: 'a/b',
    bodyJson: '{"x":1,"token":"t"}',
  })
})
