const QUALITY = 0.92

interface Size {
  width: number
  height: number
}

/** The same proportions, with sides of at most so many pixels. */
function fitInto({ width, height }: Size, longest: number): Size {
  const scale = Math.min(1, longest / Math.max(width, height))
  return { width: Math.round(width * scale), height: Math.round(height * scale) }
}

/** The picture with smaller sides, unless that makes the file larger. */
export async function compressBySize(file: File, longest: number): Promise<File> {
  const picture = await createImageBitmap(file)
  const { width, height } = fitInto(picture, longest)
  const surface = new OffscreenCanvas(width, height)
  surface.getContext('2d')?.drawImage(picture, 0, 0, width, height)
  picture.close()
  const type = file.type === 'image/png' ? file.type : 'image/jpeg'
  const smaller = await surface.convertToBlob({ type, quality: QUALITY })
  return smaller.size > file.size ? file : new File([smaller], file.name, { type })
}
