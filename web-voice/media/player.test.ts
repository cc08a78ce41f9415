import { afterEach, expect, test, vi } from 'vitest'
import { createVideoPlayer, type PlayerStyle } from './player'

afterEach(() => void vi.unstubAllGlobals())

test.each<[PlayerStyle | undefined, boolean, boolean]>([
  [undefined, true, true],
  [{}, false, false],
  [{ controls: true }, true, false],
  [{ playsinline: true }, false, true],
])('A video in the style %j has controls: %s, plays inline: %s', (style, controls, playsInline) => {
  vi.stubGlobal('document', { createElement: () => ({ style: {}, append() {} }) })
  const player = createVideoPlayer({ stream_id: 's', media: null }, style)
  expect(player).toMatchObject({ controls, playsInline })
})
