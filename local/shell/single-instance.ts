import {
  linkSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  watch,
  writeFileSync,
} from 'node:fs'
import { join } from 'node:path'

export interface Start {
  argv: string[]
  workingDirectory: string
  additionalData: unknown
}

function read(path: string): string {
  try {
    return readFileSync(path, 'utf8')
  } catch {
    return ''
  }
}

/** A process id alone may belong to another program by now: its start time tells them apart. */
function identify(pid: number): string {
  const stat = read(`/proc/${pid}/stat`)
  const details = stat.slice(stat.lastIndexOf(')') + 2).split(' ')
  // A killed process stays listed until its parent takes notice.
  return details[0] === 'Z' ? '' : `${pid} ${details[19] ?? ''}`
}

function isAlive(holder: string): boolean {
  const pid = Number.parseInt(holder, 10)
  if (!pid) return false
  try {
    process.kill(pid, 0)
  } catch (error) {
    // One of another user may have got the number since.
    if ((error as NodeJS.ErrnoException).code !== 'EPERM') return false
  }
  return identify(pid) === holder
}

/**
 * Lets one process at a time use a data folder. Everything here is synchronous, because the
 * application asks for the lock and may end in the same breath: the arguments of a refused start
 * wait in files for the process that holds the lock.
 */
export class SingleInstance {
  private readonly lock: string
  private readonly starts: string
  private held = false

  constructor(dataFolder: string) {
    this.lock = join(dataFolder, 'instance.lock')
    this.starts = join(dataFolder, 'instance.starts')
    mkdirSync(this.starts, { recursive: true })
  }

  get isHeld(): boolean {
    return this.held
  }

  acquire(): boolean {
    if (this.held) return true
    const own = `${this.lock}.${process.pid}`
    try {
      // On a full disk an empty file would stay.
      writeFileSync(own, identify(process.pid))
      for (let attempt = 0; attempt < 5 && !this.held; attempt++) {
        try {
          linkSync(own, this.lock)
          this.held = true
        } catch {
          const holder = read(this.lock)
          if (isAlive(holder)) return false
          this.takeAway(holder)
        }
      }
      return this.held
    } finally {
      rmSync(own, { force: true })
    }
  }

  /**
   * From a holder that doesn't answer. Only Linux tells when a process started: elsewhere the lock of
   * one that was killed may name another program by now.
   */
  takeOver(): boolean {
    if (/ \d/.test(identify(process.pid))) return false
    this.takeAway(read(this.lock))
    return this.acquire()
  }

  release(): void {
    if (!this.held) return
    this.held = false
    rmSync(this.lock, { force: true })
  }

  report(start: Start): void {
    const name = `${Date.now()}-${process.pid}`
    writeFileSync(join(this.starts, `${name}.part`), JSON.stringify(start))
    renameSync(join(this.starts, `${name}.part`), join(this.starts, name))
  }

  onStart(listener: (start: Start) => void): void {
    for (const name of readdirSync(this.starts)) rmSync(join(this.starts, name), { force: true })
    const watcher = watch(this.starts, () => {
      for (const name of readdirSync(this.starts).sort()) {
        if (name.endsWith('.part')) continue
        const text = read(join(this.starts, name))
        rmSync(join(this.starts, name), { force: true })
        if (text) listener(JSON.parse(text))
      }
    })
    watcher.unref()
  }

  /** Removes the lock of a process that has ended, unless another start was faster. */
  private takeAway(holder: string): void {
    const moved = `${this.lock}.old.${process.pid}`
    try {
      renameSync(this.lock, moved)
      if (read(moved) !== holder) linkSync(moved, this.lock)
    } catch {}
    rmSync(moved, { force: true })
  }
}
