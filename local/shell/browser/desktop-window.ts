import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { removeTitleBar, setParent } from './window-properties'

const run = promisify(execFile)

/** What only the window manager can give a window. */
type Feature = 'above' | 'demands_attention' | 'skip_taskbar' | 'sticky'

/** A window of the X display: the browser itself can neither hide it nor keep it on top. */
export class DesktopWindow {
  private orders: Promise<unknown> = Promise.resolve()

  constructor(private readonly id: string) {}

  show(): void {
    this.order(async () => {
      const { stdout } = await run('xdotool', ['get_desktop'])
      await run('xdotool', ['set_desktop_for_window', this.id, stdout.trim()])
    })
    this.order(() => run('xdotool', ['windowmap', this.id]))
  }

  /** Completes when the window is out of sight. */
  hide(): Promise<unknown> {
    // Some window managers go on listing a window that is out of sight.
    this.set('skip_taskbar', true)
    this.order(() => run('xdotool', ['windowunmap', this.id]))
    return this.orders
  }

  focus(): void {
    this.order(() => run('xdotool', ['windowraise', this.id, 'windowfocus', this.id]))
  }

  set(feature: Feature, on: boolean): void {
    const change = `${on ? 'add' : 'remove'},${feature}`
    this.order(() => run('wmctrl', ['-i', '-r', this.id, '-b', change]))
  }

  removeTitleBar(): void {
    this.order(() => removeTitleBar(Number(this.id)))
  }

  setParent(parent: DesktopWindow): void {
    this.order(() => setParent(Number(this.id), Number(parent.id)))
  }

  /** Comes before its parent again once that is back in sight, and takes the focus. */
  standAbove(parent: DesktopWindow | undefined): void {
    parent?.order(async () => {
      this.setParent(parent)
      this.focus()
    })
  }

  /** One after the other: a window that is shown and hidden at once ends up hidden. */
  private order(action: () => Promise<unknown>): void {
    // The window may have gone, or there is no window manager to ask.
    this.orders = this.orders.then(action).catch(() => {})
  }
}

/** Finds the window with this title, which the display learns a moment after the browser. */
export async function adoptWindow(title: string): Promise<DesktopWindow | undefined> {
  for (let attempt = 0; attempt < 50; attempt++) {
    const found = await run('xdotool', ['search', '--name', `^${title}$`]).catch(() => undefined)
    const id = found?.stdout.trim().split('\n')[0]
    if (id) return new DesktopWindow(id)
    await new Promise((resolve) => setTimeout(resolve, 20))
  }
}
