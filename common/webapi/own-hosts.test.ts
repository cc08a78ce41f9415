import { expect, test } from 'vitest'
import { mergeConfiguration } from '../config/merge'
import { isOwnAddress, isPlatformPage } from './own-hosts'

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

test.each([
  ['https://www.zerva.example/topic/h5/exchange?a=/japi/', true],
  ['https://pcapi.zerva.example/H5/chat/index', true],
  ['https://vebo.zerva.example/user/main/1', true],
  ['https://elsewhere.test/topic/h5/exchange', false],
  ['https://passport.zerva.example/index/login', false],
  ['https://pay.zerva.example/', false],
  ['https://webconf.zerva.example/resource/', false],
  ['https://pcapi.zerva.example/japi/channel/pc/first/exit', false],
  ['https://pcapi.zerva.example//x/..//%4Aapi;a=1/channel', false],
  ['https://pcapi.zerva.example/%/pcgapi/a', false],
  ['https://pcapi.zerva.example/%256Aapi/channel', false],
  ['https://www.zerva.example/api/v1/timestamp', false],
])('whether %s is a page that may know its reader: %s', (address, isPage) => {
  expect(isPlatformPage(address, mergeConfiguration({ system: 'linux' }))).toBe(isPage)
})

test('a local platform counts as it is configured', () => {
  const config = mergeConfiguration({ system: 'linux', localPlatform })
  expect(isOwnAddress('http://127.0.0.1:2/a', config)).toBe(true)
  expect(isOwnAddress('http://127.0.0.1:22/a', config)).toBe(false)
})
