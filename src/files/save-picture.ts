import { toast } from 'react-toastify/unstyled'

/** The picture service turns formats that other programs can't open into PNG. */
export function handleSrc(src: string, name = 'filename'): { src: string; name: string } {
  if (/\.(?:jpe?g|png|gif)/i.test(src)) return { src, name }
  return {
    src: src.replace(/\?.*|$/, '?imageView2/format/png'),
    name: name.replace(/(?:\.[^.]*)?$/, '.png'),
  }
}

const ENDINGS: Readonly<Record<string, string>> = {
  'image/jpeg': 'jpg',
  'image/gif': 'gif',
  'image/webp': 'webp',
}

/** Whoever sent the picture has named it, and may have sent something else: it must not be run. */
export const toPictureName = (name: string, type: string): string =>
  /\.(?:jpe?g|png|gif|webp|bmp)$/i.test(name) ? name : `${name}.${ENDINGS[type] ?? 'png'}`

/**
 * Saves a picture as a file. A picture that the page made itself is released afterwards.
 */
export async function downloadImage(address: string, fileName?: string): Promise<void> {
  if (address.startsWith('blob')) {
    save(address, fileName)
    return
  }
  const { src, name } = handleSrc(address, fileName)
  try {
    const answer = await fetch(src)
    if (!answer.ok) throw new Error(`The picture came with status ${answer.status}`)
    const picture = await answer.blob()
    save(URL.createObjectURL(picture), toPictureName(name, picture.type))
  } catch {
    toast.error('网络异常，请稍后再试')
  }
}

/** The same for a picture that is still shown elsewhere. */
export async function savePicture(address: string, fileName?: string): Promise<void> {
  if (!address.startsWith('blob')) return downloadImage(address, fileName)
  const picture = await (await fetch(address)).blob()
  save(URL.createObjectURL(picture), fileName)
}

function save(address: string, name = 'filename') {
  const link = document.createElement('a')
  link.href = address
  link.download = name
  link.click()
  URL.revokeObjectURL(address)
}
