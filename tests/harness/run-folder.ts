import { mkdtempSync, readdirSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { TestProject } from 'vitest/node'
import { build } from '../../scripts/build.mjs'
import { removeFolder } from '../../scripts/remove-folder.mjs'

declare module 'vitest' {
  interface ProvidedContext {
    /** Where everything that this run writes goes: data folders, sockets. */
    runFolder: string
  }
}

const PREFIX = 'zv-tests-'

export default async function prepareRun(project: TestProject) {
  await build()
  removeDeadRuns()
  const folder = mkdtempSync(join(tmpdir(), `${PREFIX}${process.pid}-`))
  project.provide('runFolder', folder)
  // For what browsers and applications leave in the temporary folder.
  process.env.TMPDIR = folder
  // Workers end what they have shared only while the run is closing.
  process.once('exit', () => removeFolder(folder))
}

/** A run that was killed ends its processes all the same, but leaves its folder. */
function removeDeadRuns() {
  for (const name of readdirSync(tmpdir())) {
    const pid = name.startsWith(PREFIX) && Number.parseInt(name.slice(PREFIX.length), 10)
    if (pid && !isAlive(pid)) removeFolder(join(tmpdir(), name))
  }
}

function isAlive(pid: number) {
  try {
    process.kill(pid, 0)
    return true
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EPERM'
  }
}
