export interface FirstFrame {
  picture: Blob
  width: number
  height: number
  /** Of the video, in seconds. */
  duration: number
}

/** Videos often begin black. */
const START = 0.1

/** A picture of how the video begins, for its cover. */
export async function captureFirstFrame(file: File): Promise<FirstFrame> {
  const address = URL.createObjectURL(file)
  const video = document.createElement('video')
  // Browsers don't play what isn't in the page.
  video.style.cssText = 'position: fixed; left: 100vw; top: 100vh; pointer-events: none'
  video.muted = true
  document.body.append(video)
  try {
    await canPlay(video, address)
    return await draw(video)
  } finally {
    video.remove()
    URL.revokeObjectURL(address)
  }
}

function canPlay(video: HTMLVideoElement, address: string): Promise<void> {
  return new Promise((resolve, reject) => {
    video.oncanplay = () => resolve()
    video.onerror = () => reject(new Error('上传错误'))
    video.src = address
    video.currentTime = START
    // Ends with the element, which is no failure.
    video.play().catch(() => {})
  })
}

async function draw(video: HTMLVideoElement): Promise<FirstFrame> {
  const { videoWidth: width, videoHeight: height, duration } = video
  const surface = document.createElement('canvas')
  Object.assign(surface, { width, height })
  surface.getContext('2d')?.drawImage(video, 0, 0, width, height)
  const picture = await new Promise<Blob | null>((resolve) => surface.toBlob(resolve))
  if (!picture) throw new Error('获取首帧二进制失败')
  return { picture, width, height, duration }
}
