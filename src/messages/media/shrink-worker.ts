export interface ShrinkOrder {
  file: Blob
  /** Lower pictures keep theirs. */
  height: number
}

// Scaling a photo down would hold the page up for a tenth of a second.
addEventListener('message', async ({ data, ports: [answer] }: MessageEvent<ShrinkOrder>) => {
  try {
    answer?.postMessage(await shrink(data))
  } catch {
    answer?.postMessage(undefined)
  }
})

async function shrink({ file, height }: ShrinkOrder): Promise<Blob> {
  // With a size for the result, the browser forgets which side of a phone's photo is up.
  const picture = await createImageBitmap(file)
  const scale = Math.min(1, height / picture.height)
  const [copyWidth, copyHeight] = [picture.width * scale, picture.height * scale].map(Math.ceil)
  const surface = new OffscreenCanvas(copyWidth ?? 1, copyHeight ?? 1)
  const context = surface.getContext('2d')
  if (!context) throw new Error('Nothing can be drawn')
  context.imageSmoothingQuality = 'medium'
  context.drawImage(picture, 0, 0, surface.width, surface.height)
  return surface.convertToBlob({ type: 'image/jpeg' })
}
