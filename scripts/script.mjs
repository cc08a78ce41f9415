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
