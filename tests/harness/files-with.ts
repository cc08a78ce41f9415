import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'

/** Files of the folder that hold one of these texts, in either form that Chromium writes. */
export async function filesWith(folder: string, texts: string[]) {
  const forms = texts.flatMap((text) => [Buffer.from(text), Buffer.from(text, 'utf16le')])
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  const files = entries
    .filter((entry) => entry.isFile())
    .map((entry) => join(entry.parentPath, entry.name))
  const found = await Promise.all(
    files.map(async (file) => {
      const content = await readFile(file)
      return forms.some((form) => content.includes(form)) ? [file] : []
    }),
  )
  return found.flat()
}
