import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { build, type Rolldown } from 'vite'
import { repository } from '../../scripts/targets.mjs'

/**
 * Loads a module of the pages once more into a running one, with its styles, and publishes its exports there as
 * `window[name]`, so that a test can use what the page's own bundle keeps to itself.
 */
export async function loadModule(page: Page, path: string, name: string): Promise<void> {
  const [bundle] = (await build({
    configFile: false,
    root: repository,
    logLevel: 'error',
    define: { 'process.env.NODE_ENV': '"production"' },
    oxc: { jsx: { development: false } },
    build: { write: false, lib: { entry: join(repository, path), formats: ['iife'], name } },
  })) as Rolldown.RolldownOutput[]
  await page.evaluate(`${bundle?.output[0].code}; window.${name} = ${name}`)
  const styles = bundle?.output.find(({ fileName }) => fileName.endsWith('.css'))
  if (styles?.type !== 'asset') return
  await page.evaluate((text) => {
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(text)
    document.adoptedStyleSheets.push(sheet)
  }, String(styles.source))
}
