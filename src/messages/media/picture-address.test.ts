import { expect, test } from 'vitest'
import { removeFacePath, toPngAddress, toVideoAddress } from './picture-address'

test.each([
  ['https://p.test/a.gif?x=1', 'https://p.test/a.gif/giflive2mp4?x=1'],
  ['https://p.test/a.gif', 'https://p.test/a.gif/giflive2mp4?'],
  ['https://p.test/a.GIF', undefined],
  ['https://p.test/a.png?b.gif', undefined],
])('%s as a video is %s', (address, video) => {
  expect(toVideoAddress(address)).toBe(video)
})

test('stickers lose what follows their ending', () => {
  expect(removeFacePath('https://p.test/a.gif/face/200?x')).toBe('https://p.test/a.gif')
  expect(removeFacePath('https://p.test/a.png/face')).toBe('https://p.test/a.png/face')
})

test('only web pictures are asked for in another format', () => {
  expect(toPngAddress('https://p.test/a.heic?w=3')).toBe(
    'https://p.test/a.heic?imageView2/format/png',
  )
  expect(toPngAddress('blob:https://p.test/1')).toBeUndefined()
})
