import { LOOSE } from '#common/ipc/loose'
import { listen } from './host-link'

/** What the host may ask of the main window's page, which alone can draw pictures. */
export function answerHost() {
  listen(LOOSE.PICTURE_AS_DATA_URL, async ({ url }) => {
    let dataUrl = ''
    try {
      dataUrl = await getBase64ByURL(url)
    } catch (error) {
      console.error('This picture can’t be read', error)
    }
    console.log('dataURL', dataUrl)
    hostChannel.send(LOOSE.PICTURE_AS_DATA_URL, { [url]: dataUrl })
  })
  listen(LOOSE.PRINT_UPDATER_MESSAGE, (message) => console.warn('printUpdaterMessage', message))
}

async function getBase64ByURL(url: string, { type = 'image/png', quality = 0.8 } = {}) {
  const picture = new Image()
  // Without it the canvas keeps its content from the page.
  picture.crossOrigin = 'anonymous'
  picture.src = url
  await picture.decode()
  const canvas = document.createElement('canvas')
  canvas.width = picture.naturalWidth
  canvas.height = picture.naturalHeight
  canvas.getContext('2d')?.drawImage(picture, 0, 0)
  return canvas.toDataURL(type, quality)
}
