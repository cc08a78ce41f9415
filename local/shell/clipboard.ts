export interface TextStore {
  readText(): Promise<string>
  writeText(text: string): Promise<void>
}

let ownText = ''
let store: TextStore = {
  readText: async () => ownText,
  writeText: async (text) => {
    ownText = text
  },
}

/** Joins the host's clipboard to the browser's, so that a page pastes what the host copied. */
export function connectClipboard(browserClipboard: TextStore): void {
  store = browserClipboard
}

export const clipboard = {
  readText: () => store.readText(),
  writeText: (text) => store.writeText(text),
  clear() {
    store.writeText('').catch((error) => console.error('The clipboard was not cleared:', error))
  },
} satisfies Pick<Electron.Clipboard, 'readText' | 'writeText' | 'clear'>
