import type { BrowserWindow } from 'electron'
import { loadEngine } from '../engines/load'

loadEngine('im')

/** Answers the IM calls of the main window's page. There are none yet. */
export function registryListen(_getMainWindow: () => BrowserWindow | undefined) {}
