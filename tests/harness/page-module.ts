import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { build, type Rolldown } from 'vite'
import { repository } from '../../scripts/targets.mjs'

interface BuiltModule {
  code: string
  styles: string
}

/** Each is built once for a test file. */
const built = new Map<string, Promise<BuiltModule>>()

/**
 * Loads a module of the pages once more into a running one, with its styles, and publishes its
 * exports there as `window[name]`, so that a test can use what the page's own bundle keeps to itself.
 */
export async function loadModule(page: Page, path: string, name: string): Promise<void> {
  const building = built.get(path) ?? buildModule(path)
  built.set(path, building)
  const { code, styles } = await building
  await page.evaluate(`window.${name} = (() => { ${code}\n return loaded })()`)
  if (!styles) return
  await page.evaluate((text) => {
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(text)
    document.adoptedStyleSheets.push(sheet)
  }, styles)
}

async function buildModule(path: string): Promise<BuiltModule> {
  const lib = { entry: join(repository, path), formats: ['iife' as const], name: 'loaded' }
  const [bundle] = (await build({
    configFile: false,
    root: repository,
    logLevel: 'error',
    define: { 'process.env.NODE_ENV': '"production"' },
    oxc: { jsx: { development: false } },
    build: { write: false, lib },
  })) as Rolldown.RolldownOutput[]
  const styles = bundle?.output.find(({ fileName }) => fileName.endsWith('.css'))
  return {
    code: bundle?.output[0].code ?? '',
    styles: styles?.type === 'asset' ? String(styles.source) : '',
  }
}
