/** Rows draw nothing higher. */
const HEIGHT = 560
/** Pixels. Such a picture may be drawn itself. */
const SMALL = 1_000_000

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
  copies.get(address)?.then(
    (copy) => URL.revokeObjectURL(copy),
    () => {},
  )
  copies.delete(address)
  URL.revokeObjectURL(address)
}

async function makeCopy(address: string): Promise<string> {
  const file = await (await fetch(address)).blob()
  const { naturalWidth, naturalHeight } = await readHeader(address)
  // A copy wouldn't move.
  if (file.type === 'image/gif' || naturalWidth * naturalHeight <= SMALL) return address
  const resizeHeight = Math.min(naturalHeight, HEIGHT)
  // Unlike a picture element's, this decoding keeps out of the page's way.
  const picture = await createImageBitmap(file, { resizeHeight, resizeQuality: 'medium' })
  const surface = new OffscreenCanvas(picture.width, picture.height)
  surface.getContext('bitmaprenderer')?.transferFromImageBitmap(picture)
  return URL.createObjectURL(await surface.convertToBlob({ type: 'image/jpeg' }))
}

/** A picture that nobody draws isn't decoded. */
function readHeader(address: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const picture = new Image()
    picture.onload = () => resolve(picture)
    picture.onerror = reject
    picture.src = address
  })
}
