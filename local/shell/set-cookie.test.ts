import { expect, test } from 'vitest'
import { parseSetCookie } from './set-cookie'

const url = 'https://passport.example/login'

test.each([
  ['a=1', { name: 'a', value: '1', secure: false, httpOnly: false }],
  [
    'token=x=y==; Path=/; Domain=.example; Secure; HttpOnly',
    { value: 'x=y==', path: '/', domain: '.example', secure: true, httpOnly: true },
  ],
  ['a=1; samesite=none; Max-Age=60', { sameSite: 'None', expires: 1060 }],
  ['a=; Expires=Thu, 01 Jan 1970 00:00:00 GMT', { value: '', expires: 1 }],
])('%s', (line, cookie) => {
  expect(parseSetCookie(line, url, 1_000_000)).toMatchObject({ url, ...cookie })
})

test('a line without a name is no cookie', () => {
  expect(parseSetCookie('=1', url)).toBeUndefined()
})
