import { expect, test } from 'vitest'
import { getCMDArgs, routeStart } from './start-arguments'

test.each([
  ['the last of several wins', ['app', '--openType=', '--openType=pcclient'], 'pcclient'],
  ['a value may be empty', ['app', '--openType=pcclient', '--openType='], ''],
  ['a value may hold an equals sign', ['app', '--openType=a=b'], 'a=b'],
  ['no match', ['app', 'openType=pcclient', '--openTypes=pcclient', '--openType'], 'none'],
])('a start argument: %s', (_name, startArguments, value) => {
  expect(getCMDArgs('openType', startArguments, 'none')).toBe(value)
})

const link = 'zvchannel://main?fid=1'

test.each([
  [['app', '--openType=pcclient'], { type: 'pcclient' }],
  [['app', '--opentype=pcclient', link], { type: 'pcclient' }],
  [['app', '--openType=other', '--opentype=pcclient', link], { type: 'link', link }],
  [['app', link, '--allow-file-access', 'C:\\'], { type: 'link', link }],
  [['app', 'https://example.test'], { type: 'plain' }],
  [['C:\\Programs\\ZVChannelClient.exe', '--hidden'], { type: 'plain' }],
  [[], { type: 'plain' }],
])('a start with %j', (startArguments, route) => {
  expect(routeStart(startArguments)).toEqual(route)
})
