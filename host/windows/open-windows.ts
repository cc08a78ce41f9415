import type { WebContents } from 'electron'
import type { BaseWindow } from './base-window'

/** The application's windows by their page, for as long as they exist. */
export const openWindows = new Map<WebContents, BaseWindow>()
