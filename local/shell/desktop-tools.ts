import { type ChildProcess, spawn } from 'node:child_process'

/** Whether a person can see what a tool shows. Test runs never reach outside the application. */
export function hasDesktop(): boolean {
  return Boolean(process.env.DISPLAY) && !process.env.ZV_SHELL_CONTROL
}

/** Tells the person at the terminal about something that has no place on a screen. */
export function announce(line: string): void {
  if (!process.env.ZV_SHELL_CONTROL) process.stderr.write(`${line.replaceAll('\n', ' ')}\n`)
}

const runningTools = new Set<ChildProcess>()
process.on('exit', () => {
  for (const tool of runningTools) tool.kill()
})

export interface RunningTool {
  /** Rejects where the tool is not installed. */
  readonly finished: Promise<{ code: number | null; output: Buffer }>
  stop(): void
}

/** Runs a tool that ends with the application and never keeps it from ending. */
export function runTool(command: string, args: string[]): RunningTool {
  const tool = spawn(command, args, { stdio: ['ignore', 'pipe', 'ignore'] })
  const output: Buffer[] = []
  runningTools.add(tool)
  tool.unref()
  // A child's pipe is a socket and would keep the event loop alive by itself.
  if ('unref' in tool.stdout && typeof tool.stdout.unref === 'function') tool.stdout.unref()
  tool.stdout.on('data', (chunk: Buffer) => output.push(chunk))
  const finished = new Promise<{ code: number | null; output: Buffer }>((resolve, reject) => {
    tool.on('error', reject)
    tool.on('close', (code) => resolve({ code, output: Buffer.concat(output) }))
  }).finally(() => runningTools.delete(tool))
  return { finished, stop: () => tool.kill() }
}

/** Starts a program of the person's desktop, which goes on when the application ends. */
export function launch(command: string, args: string[]): Promise<void> {
  return new Promise((resolve, reject) => {
    const program = spawn(command, args, { detached: true, stdio: 'ignore' })
    program.on('error', reject)
    program.on('spawn', () => {
      program.unref()
      resolve()
    })
  })
}
