import { PAGE_NEEDS } from '#common/ipc/page-needs'
import { UPDATES } from '#common/ipc/updates'
import { listen } from './host-link'

/** What the host may ask of the main window's page, which alone can draw pictures. */
export function answerHost() {
  listen(PAGE_NEEDS.PICTURE_AS_DATA_URL, async ({ url }) => {
    let dataUrl = ''
    try {
      dataUrl = await getBase64ByURL(url)
    } catch (error) {
      console.error('This picture can’t be read', error)
    }
    console.log('dataURL', dataUrl)
    hostChannel.send(PAGE_NEEDS.PICTURE_AS_DATA_URL, { [url]: dataUrl })
  })
  listen(UPDATES.PRINT_UPDATER_MESSAGE, (message) => console.warn('printUpdaterMessage', message))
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
