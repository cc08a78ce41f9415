import type { DevtoolsEngine, InspectedWindow } from '#common/engines/devtools'

const views = new Map<string, { window: InspectedWindow; name: string }>()
let activeKey: string | undefined

export const addView: DevtoolsEngine['addView'] = (key, window, name) => {
  views.set(key, { window, name })
  activeKey ??= key
}

export const activateView: DevtoolsEngine['activateView'] = (key) => {
  if (views.has(key)) activeKey = key
}

export const removeView: DevtoolsEngine['removeView'] = (key) => {
  views.delete(key)
  if (activeKey === key) activeKey = views.keys().next().value
}

/** Opens the shell's own tools for the active window, where the shell has them. */
export const show: DevtoolsEngine['show'] = () => {
  const window = activeKey === undefined ? undefined : views.get(activeKey)?.window
  if (window && !window.isDestroyed()) window.webContents.openDevTools?.()
}
