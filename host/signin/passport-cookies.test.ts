import { expect, test, vi } from 'vitest'
import { setCookieStringToDetails } from './passport-cookies'

vi.mock('../store/storage', () => ({}))
vi.mock('../logs/logger', () => ({}))

const now = () => Math.floor(Date.now() / 1000)

test.each([
  [
    'a=1; Path=/; SameSite=Lax; Secure; HttpOnly',
    { name: 'a', value: '1', path: '/', httpOnly: true, url: 'https://www.zerva.example/' },
  ],
  ['token=YWJj==; secure', { value: 'YWJj==', httpOnly: false }],
  [
    'a=Secure; domain=.zerva.example',
    { value: 'Secure', domain: '.zerva.example', url: 'https://.zerva.example/' },
  ],
  ['a=1; Expires=Fri, 31 Dec 9999 00:00:00 GMT', { expirationDate: undefined }],
  ['a=; Expires=Thu, 01 Jan 1970 00:00:00 GMT', { expirationDate: 1 }],
  ['a=1; Max-Age=soon', { expirationDate: undefined }],
])('%s', (text, expected) => {
  expect(setCookieStringToDetails(text)).toMatchObject({
    ...expected,
    sameSite: 'no_restriction',
    secure: true,
  })
})

test('an age counts from now, and over a date', () => {
  const cookie = setCookieStringToDetails('a=1; Max-Age=60; Expires=Thu, 01 Jan 1970 00:00:00 GMT')
  expect((cookie?.expirationDate ?? 0) - now()).toBeGreaterThan(55)
})

test('a text without a name is no cookie', () => {
  expect(setCookieStringToDetails('=1; Path=/')).toBeUndefined()
})
