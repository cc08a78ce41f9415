import { expect, test } from 'vitest'
import { toWebAddress } from './web-address'

test.each([
  ['http://videos.test/a', 'http://videos.test/a'],
  ['HTTPS://videos.test/a', 'HTTPS://videos.test/a'],
  ['//videos.test/a', 'https://videos.test/a'],
  ['ftp://videos.test/a', 'https://videos.test/a'],
  ['videos.test/a?from=http://b', 'https://videos.test/a?from=http://b'],
])('%s is reached as %s', (address, expected) => {
  expect(toWebAddress(address)).toBe(expected)
})
