import { join } from 'node:path'
import { build } from 'vite'
import { repository } from './targets.mjs'

/** @typedef {{ code: string, styles: string }} BuiltModule */

/**
 * Each is built once for a process.
 * @type {Map<string, Promise<BuiltModule>>}
 */
const built = new Map()

/**
 * Loads a module of the pages once more into a running one, with its styles, and publishes its
 * exports there as `window[name]`, for tests and measurements that need what the page's own bundle
 * keeps to itself.
 * @param {import('playwright-core').Page} page
 * @param {string} path
 * @param {string} name
 */
export async function loadModule(page, path, name) {
  const building = built.get(path) ?? buildModule(path)
  built.set(path, building)
  const { code, styles } = await building
  await page.evaluate(`window.${name} = (() => { ${code}\n return loaded })()`)
  if (!styles) return
  await page.evaluate((text) => {
    const { CSSStyleSheet, document } = /** @type {any} */ (globalThis)
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(text)
    document.adoptedStyleSheets.push(sheet)
  }, styles)
}

/** @returns {Promise<BuiltModule>} */
async function buildModule(/** @type {string} */ path) {
  /** @type {['iife']} */
  const formats = ['iife']
  const lib = { entry: join(repository, path), formats, name: 'loaded' }
  const [bundle] = /** @type {import('vite').Rolldown.RolldownOutput[]} */ (
    await build({
      configFile: false,
      root: repository,
      logLevel: 'error',
      define: { 'process.env.NODE_ENV': '"production"' },
      oxc: { jsx: { development: false } },
      build: { write: false, lib },
    })
  )
  const styles = bundle?.output.find(({ fileName }) => fileName.endsWith('.css'))
  return {
    code: bundle?.output[0].code ?? '',
    styles: styles?.type === 'asset' ? String(styles.source) : '',
  }
}
