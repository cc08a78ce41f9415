import { existsSync } from 'node:fs'
import { dirname, resolve } from 'node:path'
import { hasDesktop, launch } from './desktop-tools.ts'

/** Addresses and paths that had no desktop to open on, in the order asked. */
export const opened: string[] = []

/** The target is one argument of the program and never passes through a command line. */
async function open(target: string): Promise<void> {
  if (hasDesktop()) await launch('xdg-open', [target])
  else opened.push(target)
}

export const shell = {
  async openExternal(url) {
    if (!URL.canParse(url)) throw new Error('Invalid URL')
    await open(url)
  },
  async openPath(path) {
    const target = resolve(path)
    if (!existsSync(target)) return 'Failed to open path'
    return open(target).then(
      () => '',
      () => 'Failed to open path',
    )
  },
  showItemInFolder(fullPath) {
    const target = resolve(fullPath)
    if (!existsSync(target)) return
    if (!hasDesktop()) {
      opened.push(target)
      return
    }
    launch('xdg-open', [dirname(target)]).catch((error) => console.error(error.message))
  },
  beep() {
    if (hasDesktop() && process.stderr.isTTY) process.stderr.write('\u0007')
  },
} satisfies Pick<Electron.Shell, 'openExternal' | 'openPath' | 'showItemInFolder' | 'beep'>
