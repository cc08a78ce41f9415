import type { BrowserWindow } from 'electron'
import { loadEngine } from '../engines/load'

loadEngine('voice')

/** Answers the voice calls of the main window's page. There are none yet. */
export default function startVoice(_getMainWindow: () => BrowserWindow | undefined) {}
