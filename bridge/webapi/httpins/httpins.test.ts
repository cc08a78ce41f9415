import { expect, test } from 'vitest'
import { buildURL, joinURL, parseProtocol } from './addresses'
import { normalizeHeaderName, parseHeaders } from './headers'

test.each([
  ['/a#b', { x: 1, y: [2, 3] }, '/a?x=1&y%5B%5D=2&y%5B%5D=3'],
  ['/a?b=1', { none: null, nothing: undefined, zero: 0, empty: '' }, '/a?b=1&zero=0&empty='],
  ['/a#b', { none: null }, '/a#b'],
  [
    '/a',
    { day: new Date(0), record: { b: 1 } },
    '/a?day=1970-01-01T00%3A00%3A00.000Z&record=%7B%22b%22%3A1%7D',
  ],
  ['/a', new URLSearchParams({ b: '&' }), '/a?b=%26'],
  ['/a#b', undefined, '/a#b'],
])('%s with %j', (url, params, built) => {
  expect(buildURL(url, params)).toBe(built)
})

test.each([
  ['https://a.test/', '/b', 'https://a.test/b'],
  ['https://a.test', 'http://b.test/c', 'http://b.test/c'],
  ['', '/b', '/b'],
])('%s and %s', (base, url, joined) => {
  expect(joinURL(base, url)).toBe(joined)
})

test('reads protocols and headers', () => {
  expect(['ftp://a', 'mailto:b', '/c:d', ''].map(parseProtocol)).toEqual(['ftp', 'mailto', '', ''])
  const lines = [
    'Date: Wed, 23 Dec 2026 10:20:30 GMT',
    'content-type: text/plain',
    'Content-Type: text/html',
    'X-A: 1',
    'x-a: 2',
    'Set-Cookie: a=1',
    'set-cookie: b=2',
    ': nameless',
    '',
  ]
  expect(parseHeaders(lines.join('\r\n'))).toEqual({
    date: 'Wed, 23 Dec 2026 10:20:30 GMT',
    'content-type': 'text/plain',
    'x-a': '1, 2',
    'set-cookie': ['a=1', 'b=2'],
  })
  const headers = { 'content-TYPE': 'a/b', other: '1' }
  normalizeHeaderName(headers, 'Content-Type')
  expect(headers).toEqual({ 'Content-Type': 'a/b', other: '1' })
})
