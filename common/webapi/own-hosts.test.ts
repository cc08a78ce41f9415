import { expect, test } from 'vitest'
import { mergeConfiguration } from '../config/merge'
import { isOwnAddress } from './own-hosts'

const localPlatform = {
  main: 'http://127.0.0.1:1',
  pc: 'http://127.0.0.1:2',
  passport: 'http://127.0.0.1:3',
}

test.each([
  ['https://pay.zerva.example/a', true],
  ['https://WWW.zerva.example:444', true],
  ['http://www.zerva.example/a', false],
  ['https://avatar.zerva.example/a', false],
  ['https://www.zerva.example.elsewhere.test/a', false],
  ['https://www.zerva.example@elsewhere.test/a', false],
  ['no address', false],
  ['http://127.0.0.1:2/a', false],
])('%s', (address, isOwn) => {
  expect(isOwnAddress(address, mergeConfiguration({ system: 'linux' }))).toBe(isOwn)
})

test('a local platform counts as it is configured', () => {
  const config = mergeConfiguration({ system: 'linux', localPlatform })
  expect(isOwnAddress('http://127.0.0.1:2/a', config)).toBe(true)
  expect(isOwnAddress('http://127.0.0.1:22/a', config)).toBe(false)
})
