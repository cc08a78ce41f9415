import type { DataRouter } from 'react-router'

let navigateTo: DataRouter['navigate'] | undefined

export function registeNavigate(navigate: DataRouter['navigate']) {
  navigateTo = navigate
}

/** Navigates the main window's page from outside its components. */
export function appNavigate(path: string) {
  navigateTo?.(path)
}
