import { type PageStart, RECEIVER, runPreload } from './page-runtime'
import { createWire } from './wire'

/** The function through which a page's preload reaches the host, until the script takes it. */
export const BINDING = 'localShellPost'

/** Where a preload runs in frames, out of reach of their pages. */
export const FRAME_WORLD = 'local.shell.preload'

/**
 * The script that runs first in every document of a window. The browser also runs the main frame's
 * in others and also gives them the binding: there it only takes the binding away.
 */
export function pageScript(preload: string, start: PageStart): string {
  return `(() => {
  const post = globalThis.${BINDING}
  delete globalThis.${BINDING}
  if ((window.top === window) !== ${start.isMainFrame} || !post || location.protocol === 'about:') return
  ;(${runPreload})(post, (${createWire})(), ${JSON.stringify(start)}, ${JSON.stringify(RECEIVER)}, (require, process) => {
    const module = { exports: {} }
    const exports = module.exports
${preload}
  })
})()`
}
