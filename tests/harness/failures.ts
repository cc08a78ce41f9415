import { mkdir, rm, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { withTimeout } from 'es-toolkit'
import { afterEach } from 'vitest'
import { repository } from '../../scripts/targets.mjs'
import { Application } from './application'

/** Keeps a picture of every window, and the applications' output, as long as a test fails. */
afterEach(async ({ task }) => {
  const file = basename(task.file.name, '.test.ts')
  const test = task.name.replace(/[^\p{L}\p{N}]+/gu, '-')
  const folder = join(repository, 'tmp', 'failures', file, test)
  await rm(folder, { recursive: true, force: true })
  if (task.result?.state !== 'fail' || Application.running.size === 0) return
  await mkdir(folder, { recursive: true })
  // An application that hangs must not hold up the others' tests as well.
  await Promise.allSettled(
    [...Application.running].map((app, index) =>
      withTimeout(() => keep(app, join(folder, `${index}`)), 15_000),
    ),
  )
  console.error(`Pictures of the windows: ${folder}`)
})

async function keep(app: Application, place: string) {
  await writeFile(`${place}-output.txt`, app.output)
  const pictures = [...(await app.windows())].map(([name, page]) =>
    page.screenshot({ path: `${place}-${name}.png`, timeout: 5000 }),
  )
  await Promise.allSettled(pictures)
}
