import { readFileSync } from 'node:fs'
import { expect, vi } from 'vitest'
import { UiohookKey } from '#common/engines/input'
import { lin } from '../local/platform/seeds/people'
import { openForDebugging, view } from './harness/debug-views'
import { test } from './harness/test'

const HOME = 6100001
const FIRST_TABLE = 7100004
const WELCOME = 7100026

test('a greeting is written, reviewed and meanwhile left as it is', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await openForDebugging(page, HOME, FIRST_TABLE)
  const open = (secondChannelId: number) =>
    view(page, 'VoideChannelManage', { firstChannelId: HOME, secondChannelId })
  const dialog = page.getByRole('dialog', { name: '语音频道设置' })
  const button = (name: string) => dialog.getByRole('button', { name, exact: true })
  const text = dialog.getByRole('textbox', { name: '接待语内容' })
  const told = (words: string) => page.getByText(words).first().waitFor()

  await open(WELCOME)
  await vi.waitFor(async () => expect(await text.inputValue()).toContain('欢迎来到迎新角'))
  expect(await text.isDisabled()).toBe(true)
  await button('保存').click()
  await told('接待语图片内容已推送审核')
  await button('关闭').click()
  await dialog.waitFor({ state: 'detached' })

  // Nothing can be changed, let alone saved, over a greeting that has yet to come.
  const answer = await platform.control.hold('/pcgapi/ordnc/voice/reception/getReceptionShow')
  await open(FIRST_TABLE)
  const toggle = dialog.getByRole('switch', { name: '开启接待语' })
  expect([await toggle.isDisabled(), await button('保存').isDisabled()]).toEqual([true, true])
  await answer()
  await toggle.click()
  await button('保存').click()
  await told('接待语不能为空')
  await text.fill('好'.repeat(350))
  await dialog.getByText('300/300').waitFor()
  const choose = async (name: string, bytes: Buffer) => {
    const choosing = page.waitForEvent('filechooser')
    await button('上传图片2').click()
    await (await choosing).setFiles({ name, mimeType: 'image/png', buffer: bytes })
  }
  await choose('no-picture.png', Buffer.from('text'))
  await told('图片格式不支持')
  await choose('leaf.png', readFileSync('local/platform/seeds/media/leaf.png'))
  await button('移除图片2').waitFor()
  const saved: string[] = []
  page.on('request', (request) => {
    if (request.url().endsWith('/setReception') && request.method() === 'POST')
      saved.push(request.postData() ?? '')
  })
  await button('保存').dblclick()
  await told('保存成功，审核通过后生效')
  expect(saved).toEqual([expect.stringMatching(/&first_image=&second_image=http.+\.png&switch=1/)])
  expect(await text.isDisabled()).toBe(true)
})

test('a conversation has a bar of its own, which begins and ends it', async ({ app, signIn }) => {
  const page = await signIn(lin)
  await openForDebugging(page, HOME, FIRST_TABLE)
  await view(page, 'voiceActiveBar', { firstChannelId: HOME, secondChannelId: FIRST_TABLE })
  const bar = page.getByRole('region', { name: '语音状态' })
  const button = (name: string) => bar.getByRole('button', { name, exact: true })
  await bar.getByText('尝试连接中').waitFor()
  await bar.getByText('语音已连接').waitFor()

  const key = { keycode: UiohookKey.F2 }
  await app.feedInput('keydown', key)
  await page.keyboard.down('F2')
  await button('关闭麦克风').waitFor()
  await vi.waitFor(async () => expect(await bar.locator('canvas').isVisible()).toBe(true))
  await app.feedInput('keyup', key)
  await page.keyboard.up('F2')
  await button('打开麦克风').waitFor()

  await button('更多').click()
  const dialog = page.getByRole('dialog', { name: '更多' })
  await dialog.getByRole('button', { name: '声音设备选择' }).click()
  await dialog.getByRole('combobox', { name: '输入设备' }).waitFor()
  await dialog.getByRole('button', { name: '音质设置' }).click()
  await dialog.getByRole('button', { name: /^降噪模式/ }).click()
  await page.getByRole('dialog', { name: '提示' }).getByRole('button').last().click()
  await page.getByText('已为你切换到降噪模式').waitFor()
  await dialog.waitFor({ state: 'detached' })

  await button('挂断').click()
  await bar.waitFor({ state: 'detached' })
  await page.waitForURL((url) => !url.hash.includes(String(FIRST_TABLE)))
})
