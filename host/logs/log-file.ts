import { closeSync, fstatSync, mkdirSync, openSync, renameSync, write, writeSync } from 'node:fs'
import { dirname } from 'node:path'
import { promisify } from 'node:util'

const writeInBackground = promisify(write)

const LARGEST_FILE = 50 * 1024 * 1024
const LONGEST_WAIT_MS = 200

/**
 * Lines in call order in a file that two processes may append to. Writing happens in the
 * background, yet the last lines can be brought to the disk before the process exits. A full file
 * becomes the one old file.
 */
export class LogFile {
  readonly #path: string
  readonly #largest: number
  #waiting: string[] = []
  #descriptor: number | undefined
  /** Size of the file once the running write has ended. */
  #size = 0
  #isWriting = false
  #work: Promise<void> | undefined

  constructor(path: string, largest = LARGEST_FILE) {
    this.#path = path
    this.#largest = largest
  }

  append(line: string): void {
    this.#waiting.push(`${line}\n`)
    this.#work ??= this.#writeWaiting()
  }

  /** Completes when everything appended so far has been written. */
  async flush(): Promise<void> {
    await this.#work
  }

  flushSync(): void {
    const descriptor = this.#descriptor
    if (this.#isWriting && descriptor !== undefined) {
      // The running write ends on a thread of its own; only the size of the file tells when.
      const deadline = Date.now() + LONGEST_WAIT_MS
      while (fstatSync(descriptor).size < this.#size && Date.now() < deadline) {}
    }
    if (this.#waiting.length === 0) return
    try {
      const lines = this.#takeWaiting()
      writeSync(this.#open(lines.length), lines)
    } catch {
      // See #writeWaiting.
    }
  }

  async #writeWaiting() {
    // The lines of one turn of the event loop share a write.
    await Promise.resolve()
    while (this.#waiting.length > 0) {
      try {
        const lines = this.#takeWaiting()
        const descriptor = this.#open(lines.length)
        this.#isWriting = true
        await writeInBackground(descriptor, lines)
      } catch {
        // A log that can't be written has nowhere to say so; the application goes on without it.
      }
      this.#isWriting = false
    }
    this.#work = undefined
  }

  #takeWaiting(): Buffer {
    const lines = this.#waiting
    this.#waiting = []
    return Buffer.from(lines.join(''))
  }

  /** The descriptor to write the bytes to: of a new file when this one has no room for them. */
  #open(bytes: number): number {
    if (this.#descriptor !== undefined && fstatSync(this.#descriptor).nlink === 0) {
      // Somebody has cleared the log folder.
      closeSync(this.#descriptor)
      this.#descriptor = undefined
    }
    this.#descriptor ??= this.#openFile()
    if (this.#size > 0 && this.#size + bytes > this.#largest) {
      closeSync(this.#descriptor)
      this.#descriptor = undefined
      try {
        renameSync(this.#path, this.#path.replace(/(\.\w+)$/, '.old$1'))
      } catch {
        // Another program holds the old file; this one grows on until it lets go.
      }
      this.#descriptor = this.#openFile()
    }
    this.#size += bytes
    return this.#descriptor
  }

  #openFile(): number {
    mkdirSync(dirname(this.#path), { recursive: true })
    const descriptor = openSync(this.#path, 'a')
    this.#size = fstatSync(descriptor).size
    return descriptor
  }
}
