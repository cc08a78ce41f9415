import type { ReactElement } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { sleep } from '../timing/sleep'

const TRIES = 5

/**
 * The height in pixels at which an element renders in this width, 0 where it never gets one.
 * @offered
 */
export async function calcComponentHeight(element: ReactElement, width: number): Promise<number> {
  const container = document.createElement('div')
  Object.assign(container.style, {
    width: `${width}px`,
    position: 'fixed',
    top: '-20000px',
    right: '-20000px',
    lineHeight: '20px',
    fontSize: '16px',
  })
  const root = createRoot(container)
  // React can't render here and now while a component that calls this is being drawn.
  await Promise.resolve()
  try {
    flushSync(() => root.render(element))
    document.body.append(container)
    for (let tries = 1; tries < TRIES && container.offsetHeight === 0; tries++) await sleep(16)
    return container.offsetHeight
  } finally {
    root.unmount()
    container.remove()
  }
}
