import { MOST_PIXELS } from '../../components/ForeignPicture/ForeignPicture'
import type { Size } from './picture-size'
import type { ShrinkOrder } from './shrink-worker'

/** Rows draw nothing higher. */
const HEIGHT = 560
/** Pixels. Such a picture may be drawn itself. */
const SMALL = 1_000_000
/** Bytes. A photo's own preview may stand before its size. */
const HEADER = 256 * 1024

/** A picture from this computer. */
interface LocalPicture {
  size: Promise<Size>
  /** Address of a small copy; empty for a picture that is too large to be drawn. */
  copy: Promise<string>
}

const pictures = new Map<string, LocalPicture>()
let last: Promise<unknown> = Promise.resolve()

export function getLocalPicture(address: string): LocalPicture {
  const known = pictures.get(address)
  if (known) return known
  const file = fetch(address).then((answer) => answer.blob())
  const size = file.then(readSize)
  // One after another, for each takes as much memory as the picture has pixels until it is done.
  const copy = last.then(async () => toCopy(address, await file, await size))
  last = copy.catch(() => {})
  const picture = { size, copy }
  pictures.set(address, picture)
  return picture
}

/** For a picture that has been uploaded. */
export function releaseLocal(address: string): void {
  pictures.get(address)?.copy.then(
    (copy) => URL.revokeObjectURL(copy),
    () => {},
  )
  pictures.delete(address)
  URL.revokeObjectURL(address)
}

async function toCopy(address: string, file: Blob, { width, height }: Size): Promise<string> {
  const pixels = width * height
  if (pixels > MOST_PIXELS) return ''
  // A copy of a GIF wouldn't move.
  if (pixels <= SMALL || file.type === 'image/gif') return address
  return URL.createObjectURL(await shrink({ file, height: HEIGHT }))
}

async function shrink(order: ShrinkOrder): Promise<Blob> {
  const worker = new Worker(new URL('./shrink-worker.ts', import.meta.url), { type: 'module' })
  const { port1: answers, port2: port } = new MessageChannel()
  try {
    const copy = await new Promise<Blob | undefined>((resolve, reject) => {
      answers.onmessage = ({ data }) => resolve(data)
      worker.onerror = reject
      worker.postMessage(order, [port])
    })
    if (!copy) throw new Error('The picture can not be read')
    return copy
  } finally {
    // With it goes the memory that the whole picture took.
    worker.terminate()
  }
}

/** The beginning is enough, and a picture that nobody draws isn't decoded. */
async function readSize(file: Blob): Promise<Size> {
  const picture = new Image()
  const address = URL.createObjectURL(file.slice(0, HEADER, file.type))
  try {
    await new Promise((resolve, reject) => {
      picture.onload = resolve
      picture.onerror = reject
      picture.src = address
    })
    return { width: picture.naturalWidth, height: picture.naturalHeight }
  } finally {
    URL.revokeObjectURL(address)
  }
}
