import type { DataRouter, NavigateOptions } from 'react-router'

let navigateTo: DataRouter['navigate'] | undefined

export function registeNavigate(navigate: DataRouter['navigate']) {
  navigateTo = navigate
}

/** Navigates the main window's page from outside its components. */
export function appNavigate(path: string, options?: NavigateOptions) {
  navigateTo?.(path, options)
}
