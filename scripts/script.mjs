/** An error whose message says all that the person at the terminal needs. */
export class PlainError extends Error {}

/** Runs a script's task, which gives the exit code. */
export async function main(/** @type {() => Promise<number>} */ task) {
  try {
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
  // A signal that npm gets ends the shell between us, which doesn't pass it on.
  const shell = process.ppid
  const watch = setInterval(() => {
    if (process.ppid === shell) return
    clearInterval(watch)
    end()
  }, 500)
  watch.unref()
}
