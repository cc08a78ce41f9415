import { type Rectangle, screen } from 'electron'
import type { WindowSize } from '#common/ipc/window'
import type { BaseWindow } from './base-window'

/** The bounds of a window that changes its size around its centre. */
export function keepCentre(bounds: Rectangle, size: WindowSize): Rectangle {
  const { width = bounds.width, height = bounds.height } = size
  return {
    x: Math.ceil(bounds.x - (width - bounds.width) / 2),
    y: Math.ceil(bounds.y - (height - bounds.height) / 2),
    width,
    height,
  }
}

/** Beyond the screen it would hide its buttons, and what it is closed and moved by. */
export function keepWithin(bounds: Rectangle, area: Rectangle): Rectangle {
  const height = Math.min(bounds.height, area.height)
  const lowest = area.y + area.height - height
  return { ...bounds, y: Math.max(area.y, Math.min(bounds.y, lowest)), height }
}

/** Resizes also what the user can't, above the other windows while it changes. */
export function resizeWindow({ window }: BaseWindow, size: WindowSize & { center?: boolean }) {
  const before = window.getBounds()
  const bounds = keepWithin(keepCentre(before, size), screen.getDisplayMatching(before).workArea)
  const wasOnTop = window.isAlwaysOnTop()
  window.setAlwaysOnTop(true, 'pop-up-menu', 2)
  const isResizable = window.isResizable()
  window.setResizable(true)
  window.setBounds(bounds)
  window.setResizable(isResizable)
  if (size.center) window.center()
  if (!wasOnTop) window.setAlwaysOnTop(false)
}
