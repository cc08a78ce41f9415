import { type PageStart, RECEIVER, runPreload } from './page-runtime'
import { createWire } from './wire'

/** The function through which a page's preload reaches the host, until the script takes it. */
export const BINDING = 'localShellPost'

/**
 * The script that runs first in every document of a window. The browser also runs it in frames
 * and also gives them the binding: there it only takes the binding away.
 */
export function pageScript(preload: string, start: PageStart): string {
  return `(() => {
  const post = globalThis.${BINDING}
  delete globalThis.${BINDING}
  if (window.top !== window || !post || location.protocol === 'about:') return
  ;(${runPreload})(post, (${createWire})(), ${JSON.stringify(start)}, ${JSON.stringify(RECEIVER)}, (require, process) => {
    const module = { exports: {} }
    const exports = module.exports
${preload}
  })
})()`
}
