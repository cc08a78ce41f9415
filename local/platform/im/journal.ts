import {
  closeSync,
  existsSync,
  fstatSync,
  ftruncateSync,
  openSync,
  readFileSync,
  renameSync,
  writeFileSync,
} from 'node:fs'
import type { Addresses } from '../hosts'
import { addressHosts, nameHosts } from '../portable-addresses'

/**
 * Entries in one order, each a line of the file and on disk before anybody hears of it. Positions
 * count entries and so stay the same after a restart.
 */
export class Journal<Entry> {
  /** A line that can't be read keeps its place. */
  entries: (Entry | undefined)[] = []
  #descriptor: number | undefined

  constructor(
    private file: string,
    private addresses: Addresses,
  ) {}

  /** Begins with these entries where there is no file yet. */
  open(firstEntries: () => readonly Entry[]): void {
    const text = this.#read()
    this.#descriptor = openSync(this.file, 'a')
    this.entries = []
    if (text === undefined) {
      for (const entry of firstEntries()) {
        this.append(JSON.parse(addressHosts(JSON.stringify(entry), this.addresses)))
      }
      return
    }
    const lines = addressHosts(text, this.addresses).split('\n')
    // Otherwise the last run was ended while it wrote.
    if (lines.at(-1) === '') lines.pop()
    else writeFileSync(this.#descriptor, '\n')
    this.entries = lines.map(parseLine)
    const damaged = this.entries.filter((entry) => entry === undefined).length
    if (damaged > 0) process.stderr.write(`${this.file}: ${damaged} damaged lines are left out\n`)
  }

  /** Keeps what there was under a name that nothing else takes. */
  setAside(): void {
    if (existsSync(this.file)) renameSync(this.file, `${this.file}.old-${Date.now()}`)
  }

  /** What there was rests beside the new file until the next time. */
  restart(firstEntries: readonly Entry[]): void {
    this.close()
    if (existsSync(this.file)) renameSync(this.file, `${this.file}.old`)
    this.open(() => firstEntries)
  }

  append(entry: Entry): void {
    if (this.#descriptor === undefined) throw new Error('The journal is closed')
    const { size } = fstatSync(this.#descriptor)
    try {
      writeFileSync(this.#descriptor, `${nameHosts(JSON.stringify(entry), this.addresses)}\n`)
    } catch (error) {
      // On a full disk a part may stand there, to which the next entry would be joined.
      ftruncateSync(this.#descriptor, size)
      throw error
    }
    this.entries.push(entry)
  }

  close(): void {
    if (this.#descriptor !== undefined) closeSync(this.#descriptor)
    this.#descriptor = undefined
  }

  #read(): string | undefined {
    try {
      return readFileSync(this.file, 'utf8')
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') return undefined
      throw error
    }
  }
}

function parseLine(line: string) {
  try {
    return JSON.parse(line)
  } catch {
    return undefined
  }
}
