import { isBuiltin } from 'node:module'
import { basename, join } from 'node:path'
import react from '@vitejs/plugin-react'
import { build } from 'vite'
import { repository } from './targets.mjs'

/** What building the pages and serving them during development have in common. */
export const pages = {
  configFile: /** @type {const} */ (false),
  root: join(repository, 'src'),
  base: './',
  plugins: [react()],
  clearScreen: false,
}

/** Bundles the target's entries into the folder. */
export async function bundle(
  /** @type {import('./targets.mjs').Target} */ target,
  /** @type {string} */ folder,
) {
  const entries = target.entries.map((entry) => join(repository, entry))
  const output = { outDir: folder, emptyOutDir: true, sourcemap: true }
  if (target.output.endsWith('.cjs')) {
    await build({
      configFile: false,
      root: repository,
      logLevel: 'warn',
      publicDir: false,
      ssr: { noExternal: true },
      build: {
        ...output,
        ssr: true,
        minify: false,
        rolldownOptions: {
          input: entries,
          external: (id) => id === 'electron' || isBuiltin(id),
          output: {
            format: 'cjs',
            entryFileNames: basename(target.output),
            codeSplitting: false,
          },
        },
      },
    })
  } else {
    await build({
      ...pages,
      logLevel: 'warn',
      build: { ...output, target: 'chrome140', rolldownOptions: { input: entries } },
    })
  }
}
