import { readFileSync, renameSync, writeFileSync } from 'node:fs'
import type { Addresses } from './hosts'
import { STATE_VERSION, type State } from './state'

interface Saved {
  version: number
  addresses: Addresses
  state: State
}

const SAVE_DELAY = 300

/** Keeps the state in one file, which is whole at every moment. */
export class StateFile {
  #saved = ''
  #timer: NodeJS.Timeout | undefined
  #closed = false

  constructor(
    private file: string,
    private state: State,
    private addresses: Addresses,
  ) {}

  /** Lays the saved tables over those of the state. A file that can't be read is set aside. */
  load(): void {
    let text: string
    try {
      text = readFileSync(this.file, 'utf8')
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') return
      throw error
    }
    try {
      Object.assign(this.state, this.#parse(text))
    } catch (error) {
      const aside = `${this.file}.unreadable-${Date.now()}`
      renameSync(this.file, aside)
      process.stderr.write(`Starting afresh, ${(error as Error).message}. It is kept as ${aside}\n`)
    }
  }

  #parse(text: string): State {
    let saved: Saved
    try {
      saved = JSON.parse(text)
    } catch {
      throw new Error('the state file is damaged')
    }
    if (saved?.version !== STATE_VERSION) throw new Error('the state file is of another version')
    // What clients sent may hold addresses of the last run, whose ports were others.
    const now = new Map(
      Object.entries(saved.addresses).map(([host, old]) => [
        old,
        this.addresses[host as keyof Addresses],
      ]),
    )
    const moved = JSON.stringify(saved.state).replace(
      /http:\/\/127\.0\.0\.1:\d+/g,
      (address) => now.get(address) ?? address,
    )
    return JSON.parse(moved)
  }

  saveSoon(): void {
    if (!this.#closed) this.#timer ??= setTimeout(() => this.save(), SAVE_DELAY)
  }

  /** Saves for the last time; the folder may be gone afterwards. */
  close(): void {
    this.save()
    this.#closed = true
  }

  save(): void {
    clearTimeout(this.#timer)
    this.#timer = undefined
    const saved: Saved = {
      version: STATE_VERSION,
      addresses: this.addresses,
      state: this.state,
    }
    const text = JSON.stringify(saved)
    if (text === this.#saved) return
    writeFileSync(`${this.file}.new`, text)
    renameSync(`${this.file}.new`, this.file)
    this.#saved = text
  }
}
