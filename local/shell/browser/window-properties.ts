import { readFileSync } from 'node:fs'
import { connect } from 'node:net'
import { homedir } from 'node:os'
import { join } from 'node:path'

const COOKIE = 'MIT-MAGIC-COOKIE-1'
/** How the X protocol calls the type of a property that names windows. */
const WINDOW = 33

/** Takes the window manager's title bar off a window of the X display. */
export const removeTitleBar = (window: number) =>
  // Of the five values the first says that the third one, the decorations, counts.
  setProperty(window, '_MOTIF_WM_HINTS', [2, 0, 0, 0, 0])

/** Has the window manager keep the window above its parent, whichever of them is clicked. */
export const setParent = (window: number, parent: number) =>
  setProperty(window, 'WM_TRANSIENT_FOR', [parent], WINDOW)

/**
 * Without a type the property is in one of its own, which the tools at hand can't set. So this speaks
 * the few words of the X protocol that it takes.
 */
function setProperty(window: number, name: string, values: number[], type?: number): Promise<void> {
  const [, host, number = '0'] = /^(.*):(\d+)/.exec(process.env.DISPLAY ?? '') ?? []
  const isLocal = !host || host === 'unix'
  const display = isLocal
    ? connect(`/tmp/.X11-unix/X${number}`)
    : connect(6000 + Number(number), host)
  const length = Math.ceil(name.length / 4) * 4
  display.write(greeting(readCookie(number)))
  display.write(request(16, 0, [name.length], Buffer.from(name.padEnd(length, '\0'))))
  return new Promise((resolve, reject) => {
    let answer = Buffer.alloc(0)
    display.on('error', reject)
    display.on('close', () => resolve())
    display.on('data', (bytes) => {
      answer = Buffer.concat([answer, bytes])
      const greetingLength = answer.length < 8 ? 0 : 8 + answer.readUInt16LE(6) * 4
      if (answer[0] !== 1) display.destroy()
      if (!greetingLength || answer.length < greetingLength + 32) return
      const property = answer.readUInt32LE(greetingLength + 8)
      const words = [window, property, type ?? property, 32, values.length, ...values]
      display.end(request(18, 0, words))
    })
  })
}

function greeting(cookie: Buffer): Buffer {
  const head = Buffer.alloc(12)
  head.write('l')
  head.writeUInt16LE(11, 2)
  if (cookie.length === 0) return head
  head.writeUInt16LE(COOKIE.length, 6)
  head.writeUInt16LE(cookie.length, 8)
  return Buffer.concat([head, Buffer.from(`${COOKIE}\0\0`), cookie])
}

/** A request of whole four-byte words. */
function request(code: number, mode: number, words: number[], rest = Buffer.alloc(0)): Buffer {
  const head = Buffer.from([code, mode, 1 + words.length + rest.length / 4, 0])
  return Buffer.concat([head, Buffer.from(Uint32Array.from(words).buffer), rest])
}

/** What lets this user onto the display, or nothing where the display asks for nothing. */
function readCookie(display: string): Buffer {
  let file: Buffer
  try {
    file = readFileSync(process.env.XAUTHORITY ?? join(homedir(), '.Xauthority'))
  } catch {
    return Buffer.alloc(0)
  }
  // Each entry: a family, then address, display, name and data, each after its length.
  for (let at = 0; at < file.length; ) {
    at += 2
    const [, number, name, data] = Array.from({ length: 4 }, () => {
      const start = at + 2
      at = start + file.readUInt16BE(at)
      return file.subarray(start, at)
    })
    const isMeant = !number?.length || `${number}` === display
    if (isMeant && `${name}` === COOKIE && data) return data
  }
  return Buffer.alloc(0)
}
