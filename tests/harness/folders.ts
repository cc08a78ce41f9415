import { mkdtempSync } from 'node:fs'
import { join } from 'node:path'
import { inject } from 'vitest'

/** An empty folder that disappears with the test run. */
export const newFolder = (name: string) => mkdtempSync(join(inject('runFolder'), `${name}-`))
