import { spawn } from 'node:child_process'

/** @typedef {import('node:child_process').ChildProcess} ChildProcess */

const patience = 5000

/**
 * Starts a program that ends no later than this process. It has a process group of its own, so
 * that Ctrl+C in the terminal reaches this process only, which then ends each program once.
 * @param {string} program
 * @param {string[]} args
 * @param {import('node:child_process').SpawnOptions} [options]
 */
export function startChild(program, args, options) {
  const child = spawn(program, args, { detached: process.platform !== 'win32', ...options })
  if (child.pid) watcher()?.stdin?.write(`${child.pid}\n`)
  return child
}

/** Asks the program to end, insists after a while, and gives its exit code. */
export async function endChild(/** @type {ChildProcess} */ child) {
  const ended = exitCode(child)
  child.kill('SIGTERM')
  const insist = setTimeout(() => child.kill('SIGKILL'), patience)
  const code = await ended
  clearTimeout(insist)
  return code
}

/** @returns {Promise<number>} */
export function exitCode(/** @type {ChildProcess} */ child) {
  return new Promise((resolve, reject) => {
    const settle = () => resolve(child.exitCode ?? 1)
    if (child.exitCode !== null || child.signalCode !== null) settle()
    child.once('exit', settle)
    child.once('error', reject)
  })
}

const endGroups = `
while read -r group; do groups="$groups $group"; done
for group in $groups; do
  (kill -s TERM -- "-$group" && sleep ${patience / 1000} && kill -s KILL -- "-$group") 2>&- &
done`

/** @type {ChildProcess | undefined} */
let watching

/** Ends the programs where this process is killed and can't: its end of the pipe closes then. */
function watcher() {
  if (process.platform === 'win32') return undefined
  if (!watching) {
    watching = spawn('/bin/sh', ['-c', endGroups], {
      detached: true,
      stdio: ['pipe', 'ignore', 'ignore'],
    })
    watching.unref()
    const { stdin } = watching
    if (stdin && 'unref' in stdin && typeof stdin.unref === 'function') stdin.unref()
  }
  return watching
}
