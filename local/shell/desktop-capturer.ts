import { application } from './application.ts'
import { hasDesktop, runTool } from './desktop-tools.ts'
import { NativeImage } from './native-image.ts'
import { screen } from './screen.ts'

interface Source extends Omit<Electron.DesktopCapturerSource, 'thumbnail' | 'appIcon'> {
  thumbnail: NativeImage
  appIcon: null
}

/** A picture of the real display, made by ImageMagick where it is installed; else empty. */
async function pictureDisplay({ width, height }: Electron.Size): Promise<NativeImage> {
  if (!hasDesktop() || !width || !height) return NativeImage.createEmpty()
  const size = `${width}x${height}`
  const tool = runTool('import', ['-silent', '-window', 'root', '-resize', size, 'png:-'])
  return tool.finished.then(
    ({ output }) => NativeImage.createFromBuffer(output),
    () => NativeImage.createEmpty(),
  )
}

async function listScreens(thumbnailSize: Electron.Size): Promise<Source[]> {
  const displays = screen.getAllDisplays()
  const thumbnail = await pictureDisplay(thumbnailSize)
  return displays.map(({ id }, index) => ({
    id: `screen:${index}:0`,
    name: displays.length === 1 ? 'Entire Screen' : `Screen ${index + 1}`,
    display_id: String(id),
    thumbnail,
    appIcon: null,
  }))
}

/** The application's own windows: Chromium names no others to its page driver. */
function listWindows(): Source[] {
  return application.windows().map((window) => ({
    id: `window:${window.id}:1`,
    name: window.getTitle(),
    display_id: '',
    thumbnail: NativeImage.createEmpty(),
    appIcon: null,
  }))
}

export const desktopCapturer = {
  async getSources(options: Electron.SourcesOptions): Promise<Source[]> {
    if (!Array.isArray(options?.types)) throw new Error('Invalid options')
    const { types, thumbnailSize = { width: 150, height: 150 } } = options
    return [
      ...(types.includes('screen') ? await listScreens(thumbnailSize) : []),
      ...(types.includes('window') ? listWindows() : []),
    ]
  },
}
