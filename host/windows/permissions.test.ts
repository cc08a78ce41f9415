import { EventEmitter } from 'node:events'
import type { App } from 'electron'
import { expect, test, vi } from 'vitest'
import { mayUse, withholdCertificates } from './permissions'

vi.mock('electron', () => import('../testing/electron'))

test.each([
  ['zvpages://app/', 'media', true],
  ['zvpages://app/index.html', 'notifications', true],
  ['zvpages://app/', 'openExternal', false],
  ['https://player.example/', 'fullscreen', true],
  ['https://player.example/', 'notifications', false],
  ['https://player.example/zvpages://app/', 'media', false],
  ['zvpages://application/', 'media', false],
  ['zvpages://captcha/', 'notifications', false],
  ['about:srcdoc', 'media', false],
  ['', 'media', false],
])('%s may use %s: %s', (address, permission, isAllowed) => {
  expect(mayUse(permission, address)).toBe(isAllowed)
})

test('a server that asks for a certificate gets an answer, but none of those on this computer', () => {
  const app = new EventEmitter() as App
  withholdCertificates(app)
  const event = { preventDefault: vi.fn() }
  const answer = vi.fn()
  app.emit('select-client-certificate', event, null, 'a.example:443', [{ data: 'PEM' }], answer)
  expect(event.preventDefault).toHaveBeenCalled()
  expect(answer.mock.calls).toEqual([[]])
})
