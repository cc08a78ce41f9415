import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, vi } from 'vitest'
import type { Application } from './harness/application'
import { test } from './harness/test'

const readLog = (app: Application) =>
  readFile(join(app.dataFolder, 'BizLog', 'autoUpdate.log'), 'utf8')

test('a new version is loaded by itself, and one click ends the application for it', async ({
  platform,
  start,
}) => {
  await platform.control.offerUpdate('1.7.0')
  const app = await start()
  const main = await app.window('mainWindow')
  const button = main.getByRole('button', { name: '发现新版本，点击重启更新' })
  await button.waitFor()
  await main.reload()
  await button.click()
  expect(await app.ended()).toBe(0)
  const log = await readLog(app)
  expect(log).toContain('检查到有更新，开始下载新版本')
  expect(log).toContain('下载完毕！提示安装更新')
  expect(log).toContain('确认更新操作')
})

test('a damaged version is not offered, nor can a page have it installed', async ({
  platform,
  start,
}) => {
  await platform.control.offerUpdate('1.7.0', { isDamaged: true })
  const app = await start()
  const main = await app.window('mainWindow')
  await vi.waitFor(async () => expect(await readLog(app)).toContain('检查更新失败'))
  expect(await readLog(app)).toContain('sha512 checksum mismatch')
  await main.getByRole('button', { name: '最大化', exact: true }).waitFor()
  expect(await main.getByText('发现新版本').count()).toBe(0)
  await expect(main.evaluate(() => api.updateChannel())).rejects.toThrow('No new version')
})
