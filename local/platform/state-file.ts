import { readFileSync, renameSync, writeFileSync } from 'node:fs'
import type { Addresses } from './hosts'
import { addressHosts, nameHosts } from './portable-addresses'
import { STATE_VERSION, type State } from './state'

interface Saved {
  version: number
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

  /**
   * Lays the saved tables over those of the state, and answers whether there were any. A file that
   * can't be read is set aside.
   */
  load(): boolean {
    let text: string
    try {
      text = readFileSync(this.file, 'utf8')
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') return false
      throw error
    }
    try {
      Object.assign(this.state, this.#parse(text))
      return true
    } catch (error) {
      const aside = `${this.file}.unreadable-${Date.now()}`
      renameSync(this.file, aside)
      process.stderr.write(`Starting afresh, ${(error as Error).message}. It is kept as ${aside}\n`)
      return false
    }
  }

  #parse(text: string): State {
    let saved: Saved
    try {
      saved = JSON.parse(addressHosts(text, this.addresses))
    } catch {
      throw new Error('the state file is damaged')
    }
    if (saved?.version !== STATE_VERSION) throw new Error('the state file is of another version')
    return saved.state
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
    const saved: Saved = { version: STATE_VERSION, state: this.state }
    const text = nameHosts(JSON.stringify(saved), this.addresses)
    if (text === this.#saved) return
    try {
      writeFileSync(`${this.file}.new`, text)
      renameSync(`${this.file}.new`, this.file)
      this.#saved = text
    } catch (error) {
      // Such as a full disk: the next answer saves again.
      process.stderr.write(`The local platform can't save: ${(error as Error).message}\n`)
    }
  }
}
