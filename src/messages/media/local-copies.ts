/** Rows draw nothing higher. */
const HEIGHT = 560
/** Bytes. Such a file may be drawn itself. */
const SMALL = 300_000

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
  if (file.size < SMALL) return address
  // Unlike a picture element's, this decoding keeps out of the page's way.
  const picture = await createImageBitmap(file, { resizeHeight: HEIGHT, resizeQuality: 'medium' })
  const surface = new OffscreenCanvas(picture.width, picture.height)
  surface.getContext('bitmaprenderer')?.transferFromImageBitmap(picture)
  return URL.createObjectURL(await surface.convertToBlob({ type: 'image/jpeg' }))
}
