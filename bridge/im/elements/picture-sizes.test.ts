import { expect, test } from 'vitest'
import { setImageInfoFromOrigin } from './picture-sizes'

test.each([
  [198, [1000, 500], ['/rs198', 396, 198]],
  [198, [500, 1000], ['/rsh198', 198, 396]],
  [198, [150, 800], ['', 150, 800]],
  [198, [198, 198], ['', 198, 198]],
  [720, [1920, 1080], ['/rsbase', 1280, 720]],
  [720, [1081, 1921], ['/rshbase', 720, 1280]],
  [720, [1000, 1000], ['/rsbase', 720, 720]],
])('at most %i pixels on the shorter side of %j gives %j', (min, [w = 0, h = 0], expected) => {
  const originUrl = 'https://pictures.test/a'
  const { url, ...size } = setImageInfoFromOrigin({
    originUrl,
    originWidth: w,
    originHeight: h,
    min,
  })
  expect([url.replace(originUrl, ''), ...Object.values(size)]).toEqual(expected)
})
