import { expect, test } from 'vitest'
import { toShareLink } from './share-link'

const VOICE = 3

test.each([
  ['a chat room', 'https://h5.test/share?fid=1', 1, 'https://h5.test/share?fid=1'],
  [
    'a voice room',
    'https://h5.test/share?fid=1&sid=2',
    VOICE,
    'https://www.zerva.example/pages/voice-channel-share?fid=1&sid=2',
  ],
  [
    'a voice room without a query',
    'https://h5.test/share',
    VOICE,
    'https://www.zerva.example/pages/voice-channel-share',
  ],
])('the link to %s', (_case, address, type, link) => {
  expect(toShareLink(address, type)).toBe(link)
})
