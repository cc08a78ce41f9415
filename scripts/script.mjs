import { readFileSync } from 'node:fs'

/** An error whose message says all that the person at the terminal needs. */
export class PlainError extends Error {}

/** Runs a script's task, which gives the exit code. */
export async function main(/** @type {() => Promise<number>} */ task) {
  try {
    const [major = 0, minor = 0] = process.versions.node.split('.').map(Number)
    if (major < 20 || (major === 20 && minor < 19)) {
      throw new PlainError(`This needs Node 20.19 or newer. Here is ${process.version}.`)
    }
    process.exitCode = await task()
  } catch (error) {
    console.error(error instanceof PlainError ? error.message : error)
    process.exitCode = 1
  }
}

/** Calls back, perhaps repeatedly, when the person at the terminal wants the script to end. */
export function whenInterrupted(/** @type {() => void} */ end) {
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, end)
  if (!process.env.npm_lifecycle_event) return
  // Neither npm nor the shell between us passes on what ends it.
  const before = parents()
  const watch = setInterval(() => {
    if (parents() === before) return
    clearInterval(watch)
    end()
  }, 500)
  watch.unref()
}

/** The process that started this one and, where the system tells it, that one's parent. */
function parents() {
  const { ppid } = process
  try {
    const stat = readFileSync(`/proc/${ppid}/stat`, 'utf8')
    return `${ppid} ${stat.slice(stat.lastIndexOf(')')).split(' ')[2]}`
  } catch {
    return `${ppid}`
  }
}
