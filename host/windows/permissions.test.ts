import { expect, test, vi } from 'vitest'
import { mayUse } from './permissions'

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
