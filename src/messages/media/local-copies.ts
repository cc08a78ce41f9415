/** Rows draw nothing higher. */
const HEIGHT = 560

const copies = new Map<string, Promise<string>>()
let last: Promise<unknown> = Promise.resolve()

/**
 * A small copy of a picture from this computer. They are made one after another, for each takes as
 * much memory as the picture has pixels until it is done.
 */
export function toLocalCopy(address: string): Promise<string> {
  const known = copies.get(address)
  if (known) return known
  const copy = last.then(() => makeCopy(address))
  last = copy.catch(() => {})
  copies.set(address, copy)
  return copy
}

/** For a picture that has been uploaded. */
export function releaseLocal(address: string): void {
  copies.get(address)?.then(URL.revokeObjectURL, () => {})
  copies.delete(address)
  URL.revokeObjectURL(address)
}

async function makeCopy(address: string): Promise<string> {
  const picture = new Image()
  picture.src = address
  await picture.decode()
  const { naturalWidth, naturalHeight } = picture
  const scale = Math.min(1, HEIGHT / naturalHeight)
  const surface = new OffscreenCanvas(
    Math.max(1, naturalWidth * scale),
    Math.max(1, naturalHeight * scale),
  )
  surface.getContext('2d')?.drawImage(picture, 0, 0, surface.width, surface.height)
  picture.src = ''
  return URL.createObjectURL(await surface.convertToBlob({ type: 'image/webp' }))
}
