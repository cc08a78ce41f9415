import { expect, test } from 'vitest'
import { VideoElement } from './video-element'

test('a video goes to the engine with what its upload found out', () => {
  const element = new VideoElement({ videoUrl: 'blob:here', videoSize: 9, thumbUrl: 'blank' })
  element.updateVideoUrl('videos.test/v')
  element.updateVideoId('')
  element.updateSnapshotInfo({ url: 'cover', width: 640, height: 0, size: 5, duration: 2.9 })
  expect(element.getCppElement()).toMatchObject({
    videoUrl: 'https://videos.test/v',
    videoSize: 9n,
    videoType: 'mp4',
    duration: 2,
    snapshotUrl: 'cover',
    snapshotSize: 5n,
    snapshotWidth: 640,
    snapshotHeight: 0,
  })
})
