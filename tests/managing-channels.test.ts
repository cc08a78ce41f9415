import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { admin, lin, visitor, xia, ye } from '../local/platform/seeds/people'
import { signedInClient } from '../local/platform/web-api-client'
import { pageStore } from '../scripts/page-store.mjs'
import { agreeToLoss } from './harness/agree-to-loss'
import { closing } from './harness/closing'
import { go } from './harness/go'
import { test } from './harness/test'
import { whenVisible } from './harness/window-state'

const HOME = 6100001
const HALL = 7100002
const WALKS = 6100002
const PHOTOS = 7200001
const BOOKS = 6100003
const BOOK_ROOM = 7300001
const KITCHEN = 6200001
const COOK = 30020001
const KEYWORDS = '/japi/channel/pc/v3/first/keyWord'

async function enter(page: Page, channel: number, room: number) {
  await go(page, `${channel}/${room}`)
  await page.locator('#MessageList').waitFor()
}

const dialog = (page: Page) => page.getByRole('dialog')
const button = (page: Page, name: string) => dialog(page).getByRole('button', { name, exact: true })

async function openMenu(page: Page) {
  await page.getByRole('button', { name: '更多', exact: true }).first().click()
  return page.getByRole('menu', { name: '频道菜单' }).getByRole('menuitem')
}

async function choose(page: Page, name: string) {
  const entries = await openMenu(page)
  await entries.filter({ hasText: name }).click()
}

test('a new cover reaches whoever has the channel open', async ({
  app,
  platform,
  signIn,
  meet,
}) => {
  const reader = await meet(ye)
  const page = await signIn(lin)
  await Promise.all([enter(page, HOME, HALL), enter(reader, HOME, HALL)])
  expect(await (await openMenu(reader)).allInnerTexts()).toEqual([
    '我的资料',
    '消息通知',
    '退出频道',
  ])
  expect(await (await openMenu(page)).allInnerTexts()).toEqual([
    '我的资料',
    '频道管理',
    '创建分组',
    '创建子频道',
    '消息通知',
  ])
  await page.keyboard.press('Escape')
  await choose(page, '频道管理')
  expect((await dialog(page).boundingBox())?.width).toBe(930)

  const banner = reader.getByRole('complementary', { name: '子频道' }).locator('img').first()
  const before = await banner.getAttribute('src')
  await button(page, '修改封面').last().waitFor()
  await dialog(page)
    .locator('input[type=file]')
    .last()
    .setInputFiles('local/platform/seeds/media/lake.jpg')
  await closing(await app.window('image-cropper'), (cropper) =>
    cropper.getByRole('button', { name: '确定' }).click(),
  )
  await button(page, '保存').click()
  await page.getByText('修改成功').waitFor()
  await button(page, '保存').waitFor({ state: 'detached' })
  await vi.waitFor(async () => expect(await banner.getAttribute('src')).not.toBe(before))
  // Another manager may have changed the rest meanwhile.
  const saves = await platform.requests('/japi/channel/pc/first/update')
  expect(saves.at(-1)?.body).toEqual(['firstChannelId', 'bannerUrl'])
})

test('a question at the door lets in who knows the answer', async ({ platform, signIn, meet }) => {
  const stranger = await meet(visitor)
  const page = await signIn(lin)
  await Promise.all([enter(page, HOME, HALL), enter(stranger, HOME, HALL)])
  await choose(page, '频道管理')
  await button(page, '频道加入设置').click()
  await dialog(page).getByText('正确回答问题加入').click()
  // Its whole frame looks like the field.
  await dialog(page).getByText('0/20').click()
  await page.keyboard.insertText('周 几 开局？')
  await dialog(page).getByLabel('答案').fill('周五')
  const answer = await platform.control.hold('/japi/channel/pc/accessApply/type/update')
  await button(page, '保存').click()
  await dialog(page).getByLabel('答案').fill('周六')
  await answer()
  await page.getByText('保存成功').waitFor()
  const save = async () => {
    await button(page, '保存').and(page.locator('[aria-busy=false]')).click()
    // Its name is longer while it is busy.
    await dialog(page).getByRole('button', { name: '保存' }).waitFor({ state: 'detached' })
  }
  await save()
  const other = await signedInClient(platform.addresses, admin)
  const rule = { applyType: 3, question: '周几开局？', answer: '周日' }
  const path = '/japi/channel/pc/accessApply/type/update'
  await other.http.post(path, { firstChannelId: HOME, ...rule })
  await dialog(page).getByRole('textbox', { name: '问题' }).fill('下次周几开局？')
  await save()

  await stranger.getByRole('button', { name: '加入频道' }).click()
  await dialog(stranger).getByText('下次周几开局？').waitFor()
  await stranger.getByPlaceholder('请填写正确答案').fill('周日')
  await button(stranger, '确认').click()
  await stranger.getByRole('textbox', { name: '消息' }).waitFor()
})

test('keywords come late, two managers change them, and nobody writes them', async ({
  platform,
  signIn,
  meet,
}) => {
  const other = await meet(admin)
  const page = await signIn(lin)
  await Promise.all([enter(page, HOME, HALL), enter(other, HOME, HALL)])
  await platform.control.failWithStatus(`${KEYWORDS}/query`, 503)
  const openKeywords = async (page: Page) => {
    await button(page, '通用设置').click()
    await button(page, '关键词屏蔽').click()
  }
  const add = async (page: Page, word: string) => {
    await dialog(page).getByPlaceholder('请输入关键词').fill(word)
    await button(page, '添加').click()
  }
  const words = (page: Page) =>
    dialog(page).getByRole('list', { name: '关键词' }).getByRole('listitem').allInnerTexts()
  await choose(page, '频道管理')
  await openKeywords(page)
  const input = dialog(page).getByPlaceholder('请输入关键词')
  expect(await input.isDisabled()).toBe(true)

  const answer = await platform.control.hold(`${KEYWORDS}/save`)
  for (const word of ['剧透', '凶手']) await add(page, word)
  expect(await words(page)).toEqual([])
  await answer()
  await expect.poll(() => words(page)).toEqual(['剧透', '凶手'])
  expect(await input.inputValue()).toBe('')
  await button(page, '频道信息').click()
  await openKeywords(page)
  await expect.poll(() => words(page)).toEqual(['剧透', '凶手'])

  await choose(other, '频道管理')
  await openKeywords(other)
  await add(other, '结局')
  await expect.poll(() => words(other)).toEqual(['剧透', '凶手', '结局'])
  await button(page, '删除“剧透”').click()
  await expect.poll(() => words(page)).toEqual(['凶手', '结局'])
  // A double click ends on the word that has moved up, which nobody may write all the same.
  await button(page, '删除“凶手”').hover()
  await page.mouse.down({ clickCount: 2 })
  await page.mouse.up({ clickCount: 2 })

  await button(other, '关闭').click()
  await other.getByRole('textbox', { name: '消息' }).click()
  await other.keyboard.type('凶手是管家')
  await other.keyboard.press('Enter')
  await other.getByText('您的发言存在敏感内容').waitFor()
})

test('the blacklist comes in pages as it is scrolled, and forgives', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enter(page, HOME, HALL)
  await choose(page, '频道管理')
  await button(page, '黑名单').click()
  const rows = dialog(page).getByRole('row')
  await rows.nth(10).waitFor()
  await vi.waitFor(async () => {
    await rows.last().scrollIntoViewIfNeeded()
    expect(await rows.count()).toBe(46)
  })
  await rows.last().scrollIntoViewIfNeeded()
  const title = await dialog(page).getByRole('heading', { name: '黑名单' }).boundingBox()
  const head = await dialog(page).getByRole('columnheader').first().boundingBox()
  expect(head?.y).toBeGreaterThan(title?.y ?? Number.NaN)
  const asked = await platform.requests('/japi/channel/pc/first/blacklist/page')
  expect(asked.filter(({ method }) => method === 'GET')).toHaveLength(5)
  const names = await rows.locator('td:first-child').allInnerTexts()
  expect(new Set(names).size).toBe(45)

  await rows.last().getByRole('button', { name: '解封' }).click()
  await page.getByRole('button', { name: '移出', exact: true }).click()
  await vi.waitFor(async () => expect(await rows.count()).toBeLessThan(46))
  await dialog(page).getByPlaceholder('搜索成员').fill('只玩狼人')
  await vi.waitFor(async () => {
    const found = await rows.locator('td:first-child').allInnerTexts()
    expect(found.every((name) => name.includes('只玩狼人'))).toBe(true)
  })
})

test('a name by the rule of the channel is seen at once', async ({ platform, signIn, meet }) => {
  const reader = await meet(xia)
  const page = await signIn(lin)
  await Promise.all([enter(page, WALKS, PHOTOS), enter(reader, WALKS, PHOTOS)])
  await reader.locator('#MessageList').getByText('小鹿', { exact: true }).first().waitFor()
  await choose(page, '我的资料')
  for (const [place, part] of [
    ['城市', '上海'],
    ['称呼', '小-鹿'],
    ['器材', '胶片'],
  ] as const) {
    await dialog(page).getByPlaceholder(place).fill(part)
  }
  await dialog(page).getByText('6 / 12').waitFor()
  await button(page, '确定').click()
  await dialog(page).waitFor({ state: 'detached' })
  const shown = reader.locator('#MessageList').getByText('上海-小鹿-胶片', { exact: true })
  await shown.first().waitFor()

  const elsewhere = await signedInClient(platform.addresses, lin)
  await elsewhere.http.post('/japi/channel/pc/member/setFirstChannelNickname', {
    firstChannelId: WALKS,
    nickname: '北京-小鹿-胶片',
  })
  await page.locator('#MessageList').getByText('北京-小鹿-胶片').first().waitFor()
  await choose(page, '我的资料')
  expect(await dialog(page).getByPlaceholder('城市').inputValue()).toBe('北京')
})

test('do-not-disturb leaves the mentions, and ends as it began', async ({
  app,
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enter(page, HOME, HALL)
  const { hashUid } = await platform.control.account(lin)
  const tray = () => page.evaluate(() => api.tray.getMessageList())
  const open = async () => {
    await page.evaluate(() => api.showMainWindow())
    await whenVisible(app, 'mainWindow', true)
  }
  const toggle = async (status: number) => {
    await choose(page, '消息通知')
    await dialog(page).getByRole('switch', { name: '频道消息免打扰' }).click()
    const store = await pageStore(page)
    await vi.waitFor(async () => {
      const { common } = await store.evaluate(({ getState }) => getState())
      expect(common.config.secondChannelConfig[HALL]).toMatchObject({ notifyStatus: status })
    })
    await button(page, '关闭').click()
    await page.evaluate(() => api.closeWindow())
    await whenVisible(app, 'mainWindow', false)
  }
  await toggle(0)
  await platform.control.postMessages(HALL, [{ uid: xia, text: '今晚有人来吗？' }])
  const mention = { uid: xia, text: '@林间小鹿 你来吗', atUserList: [hashUid] }
  await platform.control.postMessages(HALL, [mention])
  await vi.waitFor(async () => expect(await tray()).toMatchObject([{ unreadTotal: 1 }]))

  await open()
  await toggle(1)
  await platform.control.postMessages(HALL, [{ uid: xia, text: '八点开局' }])
  await vi.waitFor(async () => expect((await tray())[0]?.text).toContain('八点开局'))
  await open()
})

test('dialogs of a channel close when another one opens', async ({ signIn }) => {
  const page = await signIn(lin)
  await enter(page, HOME, HALL)
  await choose(page, '频道管理')
  await button(page, '解散频道').click()
  await page.getByText('你正在解散频道').waitFor()
  await page.evaluate(() => history.replaceState(null, ''))
  await enter(page, WALKS, PHOTOS)
  await vi.waitFor(async () => expect(await dialog(page).count()).toBe(0))
  await choose(page, '退出频道')
  await page.getByText('你确定退出频道吗？').waitFor()
  await enter(page, HOME, HALL)
  await vi.waitFor(async () => expect(await dialog(page).count()).toBe(0))
})

test('a large channel can still be kept, a small one is gone for all its members', async ({
  app,
  platform,
  signIn,
  meet,
}) => {
  await platform.control.addMember(BOOKS, ye)
  const reader = await meet(ye)
  const page = await signIn(lin)
  await enter(page, HOME, HALL)
  await choose(page, '频道管理')
  await button(page, '解散频道').click()
  await agreeToLoss(page)
  await button(page, '取消解散频道').hover()
  const end = new Date(Date.now() + 7 * 24 * 60 * 60 * 1000).toLocaleDateString('sv')
  await page.getByText(`频道将于${end}`).waitFor()
  await button(page, '取消解散频道').click()
  await button(page, '解散频道').waitFor()

  const owner = await signIn(xia)
  await Promise.all([enter(owner, BOOKS, BOOK_ROOM), enter(reader, BOOKS, BOOK_ROOM)])
  await choose(reader, '消息通知')
  await dialog(reader).waitFor()
  await choose(owner, '频道管理')
  await button(owner, '解散频道').click()
  await owner.getByRole('button', { name: '确认' }).click()
  await owner.getByText('解散频道成功').waitFor()
  await vi.waitFor(() => expect(owner.url()).toMatch(/#\/channel\/610000[12]/))
  const channels = owner.getByRole('region', { name: '我的频道' })
  await channels.getByRole('button', { name: '周三读书夜' }).waitFor({ state: 'detached' })
  await reader.getByText('频道不存在').waitFor()
  await dialog(reader).waitFor({ state: 'detached' })
  const readersChannels = reader.getByRole('region', { name: '我的频道' })
  expect(await readersChannels.getByRole('button', { name: '周三读书夜' }).count()).toBe(0)
  expect(await reader.getByRole('button', { name: '加入频道' }).count()).toBe(0)
  await app.restart()
  const again = await app.window('mainWindow')
  const shown = again.getByRole('region', { name: '我的频道' }).getByRole('button')
  await shown.filter({ hasText: '' }).first().waitFor()
  expect(await shown.and(again.getByRole('button', { name: '周三读书夜' })).count()).toBe(0)
})

test('a dissolution whose answer is lost has happened all the same', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(COOK)
  await enter(page, KITCHEN, 7500001)
  await choose(page, '频道管理')
  await button(page, '解散频道').click()
  await platform.control.cutAnswer('/japi/channel/pc/v3/first/applyCloseChannel')
  await page.getByRole('button', { name: '确认' }).click()
  await page.getByText('网络繁忙').waitFor()
  await page.getByText('解散频道成功').waitFor()
  await vi.waitFor(() => expect(page.url()).toContain(`#/channel/${HOME}/`))
  await page.locator('#MessageList').waitFor()
  const channels = page.getByRole('region', { name: '我的频道' })
  expect(await channels.getByRole('button', { name: '深夜食堂' }).count()).toBe(0)
})

test('who tries a switch and leaves has what he saw last, unless it is refused', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enter(page, HOME, HALL)
  await choose(page, '频道管理')
  await button(page, '通用设置').click()
  const sent: (string | null)[] = []
  page.on('requestfinished', (request) => {
    if (!request.url().endsWith('/first/update')) return
    sent.push(new URLSearchParams(request.postData() ?? '').get('onlineCountSwitch'))
  })
  const control = dialog(page).getByRole('switch', { name: '展示在线人数' })
  // Each click finds the switch as the one before has left it, and no answer comes in between.
  const click = (times: number) =>
    control.evaluate(async (element: HTMLInputElement, times) => {
      for (let count = 0; count < times; count += 1) {
        element.click()
        await Promise.resolve()
      }
    }, times)
  await platform.control.failWithError('/japi/channel/pc/first/update', 500, '系统繁忙', 2)
  await click(3)
  await vi.waitFor(() => expect(sent).toEqual(['0', '0']))
  await vi.waitFor(async () => expect(await control.isChecked()).toBe(true))

  await click(4)
  await button(page, '关闭').click()
  await vi.waitFor(() => expect(sent.slice(2)).toEqual(['0', '1']))
})

test('the room where newcomers arrive has the name that it has by now', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(xia)
  await enter(page, WALKS, PHOTOS)
  const { http } = await signedInClient(platform.addresses, xia)
  const change = { firstChannelId: WALKS, secondChannelId: PHOTOS, name: '今天拍的' }
  expect(await http.post('/japi/channel/pc/second/config/edit', change)).toMatchObject({ error: 0 })
  await choose(page, '频道管理')
  await button(page, '今天拍的').waitFor()
})

test('a name that is changed back is still to be saved only while its change is on its way', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enter(page, HOME, HALL)
  await choose(page, '频道管理')
  const name = dialog(page).getByPlaceholder('最开始展示默认的频道名称')
  const before = await name.inputValue()
  for (const changeBack of [() => name.fill(before), () => button(page, '重置').click()]) {
    await name.fill('新名字')
    const answer = await platform.control.hold('/japi/channel/pc/first/update')
    await button(page, '保存').click()
    await changeBack()
    await answer()
    await button(page, '保存').click()
    await button(page, '保存').waitFor({ state: 'detached' })
    expect(await name.inputValue()).toBe(before)
  }

  // One that is tried and taken back leaves what another manager has given.
  await name.fill('试一试')
  const { http } = await signedInClient(platform.addresses, admin)
  await http.post('/japi/channel/pc/first/update', { firstChannelId: HOME, name: '桌游小屋' })
  await dialog(page).getByRole('heading', { name: '桌游小屋' }).waitFor()
  await name.fill(before)
  await button(page, '保存').waitFor({ state: 'detached' })
  expect(await name.inputValue()).toBe('桌游小屋')
})

test('a rule that was saved without an answer can be taken back', async ({ platform, signIn }) => {
  const page = await signIn(lin)
  await enter(page, HOME, HALL)
  await choose(page, '频道管理')
  await button(page, '频道加入设置').click()
  await dialog(page).getByText('发送验证消息并由管理员审核').click()
  await platform.control.cutAnswer('/japi/channel/pc/accessApply/type/update')
  await button(page, '保存').click()
  await page.getByText('网络繁忙').waitFor()
  await button(page, '保存').waitFor({ state: 'detached' })
  await dialog(page).getByText('允许任何人加入').click()
  await button(page, '保存').click()
  await page.getByText('保存成功').waitFor()
})
