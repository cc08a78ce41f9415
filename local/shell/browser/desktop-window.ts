import { execFile } from 'node:child_process'
import { promisify } from 'node:util'

const run = promisify(execFile)

/** A window of the X display: the browser itself can neither hide it nor keep it on top. */
export class DesktopWindow {
  constructor(private readonly id: string) {}

  async show(): Promise<void> {
    const { stdout } = await run('xdotool', ['get_desktop']).catch(() => ({ stdout: '' }))
    const here = stdout.trim()
    if (here) await this.order(['set_desktop_for_window', this.id, here])
    await this.order(['windowmap', this.id])
  }

  hide(): Promise<void> {
    return this.order(['windowunmap', this.id])
  }

  focus(): Promise<void> {
    return this.order(['windowraise', this.id, 'windowfocus', this.id])
  }

  keepOnTop(onTop: boolean): Promise<void> {
    return this.order(['windowstate', onTop ? '--add' : '--remove', 'ABOVE', this.id])
  }

  private async order(args: string[]): Promise<void> {
    // The window may have gone, or the window manager may not know the order.
    await run('xdotool', args, { timeout: 2000 }).catch(() => {})
  }
}

/** Finds the window with this title, which the display learns a moment after the browser. */
export async function adoptWindow(title: string): Promise<DesktopWindow | undefined> {
  for (let attempt = 0; attempt < 50; attempt++) {
    const found = await run('xdotool', ['search', '--name', `^${title}`]).catch(() => undefined)
    const id = found?.stdout.trim().split('\n')[0]
    if (id) return new DesktopWindow(id)
    await new Promise((resolve) => setTimeout(resolve, 20))
  }
}
