/*
 * Checks reading, refusing and writing of cookies against a fake document.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { cookie } from './cookie'

afterEach(() => vi.unstubAllGlobals())

test('cookies carry the platform’s prefix and end when they are told to', () => {
  const written: string[] = []
  // Reads keep returning this text, because the setter just collects what is written.
  const jar = { cookie: 'vrx_a=x%20y; vrx_empty=; a=other' }
  vi.stubGlobal('document', {
    get cookie() {
      return jar.cookie
    },
    set cookie(text: string) {
      written.push(text)
    },
  })
  // The prefixed cookie wins over the plain one, and an empty value reads as null although has
  // finds it.
  expect([cookie.get('a'), cookie.get('vrx_a'), cookie.get('empty')]).toEqual(['x y', 'x y', null])
  expect([cookie.has('empty'), cookie.remove('b'), cookie.set('Path', '/x')]).toEqual([
    true,
    false,
    false,
  ])

  cookie.set('b', 'ü;', 3600, true)
  cookie.set('b', '1', Number.POSITIVE_INFINITY)
  cookie.remove('a')
  const place = 'domain=zerva.example; path=/'
  // Three entries show that the refused calls above wrote nothing.
  expect(written).toEqual([
    `vrx_b=%C3%BC%3B; max-age=3600; ${place}; secure`,
    `vrx_b=1; expires=Fri, 31 Dec 9999 23:59:59 GMT; ${place}`,
    `vrx_a=; expires=Thu, 01 Jan 1970 00:00:00 GMT; ${place}`,
  ])
})
