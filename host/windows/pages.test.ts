import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { servePage } from './pages'

vi.mock('electron', () => import('../testing/electron'))

const root = mkdtempSync(join(tmpdir(), 'pages-'))
const folder = join(root, 'pages')
mkdirSync(join(folder, 'assets'), { recursive: true })
for (const file of [
  'secret.txt',
  'pages-secret.txt',
  'pages/index.html',
  'pages/captcha.html',
  'pages/assets/a b.js',
]) {
  writeFileSync(join(root, file), file)
}
afterAll(() => rmSync(root, { recursive: true }))

test.each([
  ['zvpages://app/index.html', 200, 'text/html; charset=utf-8'],
  ['zvpages://app/assets/a%20b.js?v=1', 200, 'text/javascript; charset=utf-8'],
  ['zvpages://app/missing.html', 404, null],
  ['zvpages://app/assets', 404, null],
  ['zvpages://app/..%2Fsecret.txt', 404, null],
  ['zvpages://app/..%2Fpages-secret.txt', 404, null],
  ['zvpages://app/%2E%2E/%2E%2E/secret.txt', 404, null],
  ['zvpages://app/%', 404, null],
  ['zvpages://other/index.html', 404, null],
  ['zvpages://captcha/captcha.html', 200, 'text/html; charset=utf-8'],
  ['zvpages://captcha/index.html', 404, null],
  // Here the vendor's script would have the run of the pages.
  ['zvpages://app/captcha.html', 404, null],
])('%s is answered with %i', async (address, status, type) => {
  const response = await servePage(folder, address)
  expect(response.status).toBe(status)
  if (type) expect(response.headers.get('Content-Type')).toBe(type)
})
