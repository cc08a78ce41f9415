import { isBuiltin } from 'node:module'
import { basename, extname, join } from 'node:path'
import react from '@vitejs/plugin-react'
import { build, createServer } from 'vite'
import { repository } from './targets.mjs'

const pages = {
  configFile: /** @type {const} */ (false),
  plugins: [react()],
  clearScreen: false,
}

/**
 * All that a document starts with, in one file: each costs a request that the application answers
 * itself. What it shares lies in the file of higher priority.
 *
 * @returns {import('vite').Rolldown.CodeSplittingGroup}
 */
function startFile(/** @type {string} */ name, /** @type {string} */ document, priority = 0) {
  const modules = new Set([join(repository, 'src', document)])
  return {
    priority,
    name(id, graph) {
      if (modules.size === 1) {
        // The set grows while it is gone through.
        for (const module of modules) {
          for (const imported of graph.getModuleInfo(module)?.importedIds ?? []) {
            modules.add(imported)
          }
        }
      }
      return modules.has(id) ? name : null
    },
  }
}

/** Bundles the target's entries into the folder. */
export async function bundle(
  /** @type {import('./targets.mjs').Target} */ target,
  /** @type {string} */ folder,
) {
  const entries = target.entries.map((entry) => join(repository, entry))
  const output = { outDir: folder, emptyOutDir: true, sourcemap: true }
  if (extname(target.output)) {
    const runsInPage = target.output.endsWith('.js')
    await build({
      configFile: false,
      root: repository,
      logLevel: 'warn',
      publicDir: false,
      ssr: { noExternal: true },
      build: {
        ...output,
        ssr: !runsInPage,
        minify: false,
        rolldownOptions: {
          input: entries,
          // Their own files belong to them.
          external: (id) => !runsInPage && (id === 'electron' || id === 'sharp' || isBuiltin(id)),
          checks: { bundlerTimings: false },
          output: {
            format: runsInPage ? 'iife' : 'cjs',
            entryFileNames: basename(target.output),
            chunkFileNames: '[name].cjs',
            codeSplitting: target.isSplit ?? false,
          },
        },
      },
    })
  } else {
    const { NODE_ENV = '' } = process.env
    // A test run sets "test", and would leave `npm start` pages for development, which are far slower.
    process.env.NODE_ENV = 'production'
    await build({
      ...pages,
      root: join(repository, 'src'),
      base: './',
      logLevel: 'warn',
      build: {
        ...output,
        target: 'chrome140',
        // The main page's policy takes no pictures that are texts.
        assetsInlineLimit: 0,
        modulePreload: { polyfill: false },
        // The clients of outside services are large, and one tries to find Node with `eval`.
        chunkSizeWarningLimit: 2000,
        rolldownOptions: {
          input: entries,
          checks: { eval: false, bundlerTimings: false },
          output: {
            codeSplitting: {
              groups: [startFile('start', 'subwindow.html', 1), startFile('main', 'index.html')],
            },
            // The bridge is there before any module that expects it.
            strictExecutionOrder: true,
            // By itself it lists all that share the file.
            chunkFileNames: ({ name }) => `assets/${name.replace(/~.*/, '')}-[hash].js`,
            assetFileNames: ({ names: [name = ''] }) =>
              `assets/${name.replace(/~.*(?=\.)/, '')}-[hash][extname]`,
          },
        },
      },
    })
    process.env.NODE_ENV = NODE_ENV
  }
}

/** Serves the pages for development, where a change shows at once. Gives their address as well. */
export async function servePages() {
  const server = await createServer({
    ...pages,
    // Pages load modules from beside src/ as well.
    root: repository,
    cacheDir: join(repository, 'build', 'vite'),
    optimizeDeps: { entries: 'src/*.html' },
    server: {
      host: '127.0.0.1',
      watch: { ignored: [join(repository, 'build'), join(repository, 'tmp')] },
    },
  })
  await server.listen()
  const { origin } = new URL(server.resolvedUrls?.local[0] ?? '')
  return { server, origin, address: `${origin}/src` }
}
