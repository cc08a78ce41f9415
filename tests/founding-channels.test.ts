import type { Locator, Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { lin, phoneless } from '../local/platform/seeds/people'
import type { Application } from './harness/application'
import { closing } from './harness/closing'
import type { Platform } from './harness/platform'
import { test } from './harness/test'
import { look, whenVisible } from './harness/window-state'

const PICTURE = 'local/platform/seeds/media/lake.jpg'
const CREATE = '/japi/channel/pc/v3/first/applyCreateChannel'

async function offer(platform: Platform, page: Page): Promise<void> {
  await platform.control.configure({ selfCreateSwitch: 1 })
  await page.reload()
}

async function choosePicture(app: Application, dialog: Page): Promise<void> {
  await dialog.getByRole('region', { name: '频道头像' }).locator('input').setInputFiles(PICTURE)
  const cropper = await app.window('image-cropper')
  await cropper.getByRole('button', { name: '确定' }).click()
  await dialog.getByText('修改头像').waitFor()
}

async function chooseTemplate(dialog: Page, name: string): Promise<void> {
  await dialog.getByRole('button', { name: '下一步' }).click()
  await dialog.getByText(name).click()
  await dialog.getByRole('button', { name: '立即创建' }).click()
}

/** The side bar waits a moment longer than the window shows. */
const reopen = (page: Page, dialog: Page) =>
  vi.waitFor(async () => {
    await page.getByRole('button', { name: '创建频道' }).click()
    await dialog.getByText('填写频道资料').waitFor({ timeout: 1000 })
  })

const hasSize = (app: Application, width: number, height: number) =>
  vi.waitFor(async () => expect(await look(app, 'createChannel')).toMatchObject({ width, height }))

test('whoever founds a channel stands in it as its owner, and is shown around', async ({
  app,
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await offer(platform, page)
  await page.getByText('来这里可以创建属于自己的频道啦').waitFor()
  await page.getByRole('button', { name: '立即创建' }).click()
  const dialog = await app.window('createChannel')
  const name = dialog.getByPlaceholder('填写您的频道名称')
  await vi.waitFor(async () => expect(await name.inputValue()).toBe('林间小鹿的频道'))
  await hasSize(app, 608, 466)
  await dialog.getByRole('button', { name: '下一步' }).click()
  await dialog.getByText('请上传频道头像').waitFor()
  await choosePicture(app, dialog)
  await hasSize(app, 608, 502)

  await name.fill('敏感词俱乐部')
  await dialog.getByRole('button', { name: '下一步' }).click()
  await dialog.getByText('频道名称包含敏感词').waitFor()
  await name.fill('湖边')
  await platform.control.failWithStatus('/japi/channel/pc/v3/first/templateList/v2', 503)
  await platform.control.failWithError(CREATE, 500, '创建太频繁')
  await chooseTemplate(dialog, '好友小窝')
  await hasSize(app, 522, 674)
  await dialog.getByText('创建太频繁').waitFor()
  // The next request founds it, and only its answer is lost.
  await platform.control.cutAnswer(CREATE)
  await dialog.getByRole('button', { name: '立即创建' }).click()
  await dialog.getByText('网络异常').waitFor()
  await dialog.getByRole('button', { name: '关闭' }).click()
  await reopen(page, dialog)
  await name.fill('湖边')
  await choosePicture(app, dialog)
  const visited = await page.evaluate(() => history.length)
  await chooseTemplate(dialog, '好友小窝')

  await page.getByText('频道创建成功').waitFor()
  await page.getByRole('heading', { name: '湖边' }).waitFor()
  expect(await page.evaluate(() => history.length)).toBe(visited)
  const requests = await platform.requests(CREATE)
  expect(requests.filter(({ method }) => method === 'POST')).toHaveLength(2)
  await whenVisible(app, 'createChannel', false)
  const welcome = page.getByRole('region', { name: '恭喜您成为频道主' })
  const column = page.getByRole('complementary', { name: '子频道' })
  const more = column.getByRole('button', { name: '更多' })
  const news = (place: Locator) => place.locator('b:empty').count()
  expect(await news(more)).toBe(1)
  await more.click()
  const manage = page.getByRole('menuitem', { name: '频道管理' })
  expect([await news(more), await news(manage)]).toEqual([0, 1])
  await page.keyboard.press('Escape')
  await welcome.getByRole('button', { name: '查看设置' }).click()
  await page.getByRole('dialog', { name: '湖边' }).waitFor()
  await page.keyboard.press('Escape')
  expect(await welcome.count()).toBe(0)

  const link = await platform.control.hold('/japi/channel/pc/share/baseInfo')
  await page.getByRole('button', { name: /^客厅/ }).click()
  await page.getByText('快邀请小伙伴加入吧！').waitFor()
  await page.getByRole('button', { name: '邀请', exact: true }).click()
  await link()
  await page.getByText('已复制链接').waitFor()
})

test('a new founder binds his phone first; a channel whose window he closed comes all the same', async ({
  app,
  platform,
  signIn,
  signOut,
}) => {
  const page = await signIn(phoneless)
  await offer(platform, page)
  const open = page.getByRole('button', { name: '创建频道' })
  await page.evaluate(() => localStorage.clear())
  await page.reload()
  const hint = page.getByText('来这里可以创建属于自己的频道啦')
  await hint.waitFor()
  await open.click()
  await hint.waitFor({ state: 'detached' })
  const dialog = await app.window('createChannel')
  await dialog.getByText('请绑定手机后创建频道').waitFor()
  await hasSize(app, 576, 334)
  const phone = dialog.getByPlaceholder('请输入手机号')
  await phone.fill('13700000000')
  await dialog.getByRole('button', { name: '获取验证码' }).click()
  await dialog.frameLocator('iframe').getByRole('dialog', { name: '安全验证' }).waitFor()
  await dialog.keyboard.press('End')
  await dialog.getByText('秒后重新获取').waitFor()
  await dialog.getByPlaceholder('请输入验证码').fill(await platform.smsCode('13700000000'))
  // The code would bind the number that got it.
  await phone.fill('13700000001')
  await dialog.getByRole('button', { name: '立即绑定' }).click()
  await dialog.getByText('请先获取验证码').waitFor()
  await phone.fill('13700000000')
  await dialog.getByRole('button', { name: '立即绑定' }).click()
  await hasSize(app, 608, 466)

  await choosePicture(app, dialog)
  const release = await platform.control.hold(CREATE)
  const isAsked = dialog.waitForRequest(`**${CREATE}`)
  await chooseTemplate(dialog, '游戏开黑')
  await isAsked
  await dialog.getByText('创建中...').waitFor()
  await dialog.getByRole('button', { name: '关闭' }).click()
  await reopen(page, dialog)
  await release()
  await page
    .getByRole('region', { name: '我的频道' })
    .getByRole('button', { name: '还没绑手机的频道' })
    .waitFor()
  expect(await look(app, 'createChannel')).toMatchObject({ isVisible: true, height: 466 })

  await dialog.getByRole('region', { name: '频道头像' }).locator('input').setInputFiles(PICTURE)
  await closing(await app.window('image-cropper'), () => signOut())
  await whenVisible(app, 'createChannel', false)
})
