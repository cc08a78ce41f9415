import type { Locator, Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { EnumBizType } from '#common/biz-types'
import { admin, lin, muted, phoneless, xia, ye } from '../local/platform/seeds/people'
import { go } from './harness/go'
import { test } from './harness/test'

const CHANNEL = 6100001
const NOTICES = 7100001
const HALL = 7100002

async function enterRoom(page: Page, room: number, channel = CHANNEL) {
  await go(page, `${channel}/${room}`)
  await page.locator(`#MessageList [data-id^="${room}"]`).first().waitFor()
}

const inputOf = (page: Page) => page.getByRole('textbox', { name: '消息' })

async function write(page: Page, text: string) {
  await inputOf(page).click()
  await page.keyboard.type(text)
  await page.keyboard.press('Enter')
}

const rowOf = (page: Page, text: string) =>
  page.locator('#MessageList [data-id]', { hasText: text })

test('a text stands in the list at once, and reaches the others', async ({
  platform,
  signIn,
  meet,
}) => {
  const other = await meet(admin)
  const page = await signIn(lin)
  await Promise.all([enterRoom(page, HALL), enterRoom(other, HALL)])
  const accept = await platform.control.hold('/local/im/send')
  await write(page, '我订好桌子了[赞]')
  await expect.poll(() => rowOf(page, '我订好桌子了').getAttribute('data-status')).toBe('unSend')
  expect(await inputOf(page).textContent()).toBe('')
  await accept()
  await rowOf(other, '我订好桌子了').getByAltText('[赞]').waitFor()
  await expect.poll(() => rowOf(page, '我订好桌子了').getAttribute('data-status')).toBe('success')

  // A room of another channel, to which the text has to go.
  await go(page, '6100001/7200004')
  await write(page, '这里有人吗')
  await expect.poll(() => rowOf(page, '这里有人吗').getAttribute('data-status')).toBe('success')
})

test('what is written before the chat has signed in stays in its place and goes out once it has', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enterRoom(page, HALL)
  // The page asks again after a while.
  await platform.control.hold('/japi/channel/pc/user/bjSign')
  const release = await platform.control.hold('/japi/channel/pc/user/bjSign')
  await page.reload()
  // A picture would have no place to wait.
  await inputOf(page).click()
  await page.getByRole('button', { name: '更多', exact: true }).last().click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('menuitem', { name: '上传图片/视频' }).click()
  await (await chooser).setFiles('local/platform/seeds/media/leaf.png')
  await page.getByText('网络异常，请稍后再试').waitFor()
  await write(page, '早上好')
  expect(await inputOf(page).textContent()).toBe('早上好')
  await release()
  await expect.poll(() => rowOf(page, '早上好').getAttribute('data-status')).toBe('success')
})

test('whoever clicks a room writes there at once, but no sentence without its beginning', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enterRoom(page, NOTICES)
  const open = async (link: Locator, keys: () => Promise<void>) => {
    const release = await platform.control.hold('/japi/channel/pc/v3/second/permission')
    await link.click()
    await keys()
    await release()
    await rowOf(page, '算我一个').first().waitFor()
    await inputOf(page).waitFor()
  }
  const room = page.getByRole('button', { name: /^约局/ })
  // The key that he holds to talk says nothing.
  await open(room, () => page.keyboard.press('F2'))
  await expect.poll(() => page.locator(':focus').getAttribute('aria-label')).toBe('消息')
  await page.keyboard.type('when?')
  expect(await inputOf(page).textContent()).toBe('when?')

  for (const link of [room, page.getByRole('button', { name: '#约局' })]) {
    await enterRoom(page, NOTICES)
    await open(link, () => page.keyboard.type('not '))
    await page.keyboard.type('today')
    expect(await inputOf(page).textContent()).toBe('')
  }
})

test('an answer mentions the sender and quotes him, once', async ({ signIn }) => {
  const page = await signIn(lin)
  await enterRoom(page, HALL)
  await rowOf(page, '当然可以').hover()
  await page.getByRole('button', { name: '回复' }).click()
  await expect.poll(() => inputOf(page).textContent()).toBe('@汽水（教新手） ')
  await page.keyboard.type('好的')
  await page.keyboard.press('Enter')
  const quote = page.getByRole('button', { name: /汽水（教新手）: 当然可以/ })
  await quote.waitFor()
  await write(page, '带两副牌')
  await rowOf(page, '带两副牌').waitFor()
  expect(await quote.count()).toBe(1)
})

test('whoever uses the buttons of the bar goes on writing, and none of them moves', async ({
  signIn,
}) => {
  const page = await signIn(lin)
  await enterRoom(page, HALL)
  const emojis = page.getByRole('button', { name: '表情' })
  const place = await emojis.boundingBox()
  await rowOf(page, '我们都是这么过来的').hover()
  await page.getByRole('button', { name: '回复' }).click()
  await page.getByRole('button', { name: '取消回复' }).click()
  await page.keyboard.type('w'.repeat(300))
  const width = await page.evaluate(() => document.documentElement.scrollWidth - innerWidth)
  expect(width).toBe(0)
  expect(await emojis.boundingBox()).toEqual(place)
  await page.getByRole('button', { name: '发送' }).click()
  expect(await emojis.boundingBox()).toEqual(place)
  await page.keyboard.type('下一句')
  await page.getByRole('button', { name: '关闭声音' }).click()
  // A space would press the button again.
  await page.keyboard.type(' 到了')
  // His own rooms can be dragged.
  const room = page.locator('[data-subchannelid="7100003"]')
  await room.hover()
  await room.getByRole('button', { name: '子频道设置' }).click()
  await page.getByRole('dialog').waitFor()
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.keyboard.type(' 吗')
  // Answers quote him.
  const row = rowOf(page, '当然可以').first()
  await row.getByRole('button', { name: '汽水（教新手）' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '@他' }).waitFor()
  await page.keyboard.type(' ？')
  expect(await inputOf(page).textContent()).toBe('下一句 到了 吗 ？')

  // Nor does it where nobody writes.
  await page.getByRole('heading', { name: '闲聊大厅' }).click()
  await page.getByRole('button', { name: '打开声音' }).click()
  await page.keyboard.press('Space')
  await page.getByRole('button', { name: '关闭声音' }).waitFor()
  // Nor in another field.
  const search = page.getByPlaceholder('搜索昵称')
  await search.fill('a')
  await page.getByRole('button', { name: '关闭声音' }).click()
  await page.keyboard.type(' b')
  expect(await search.inputValue()).toBe('a b')
  await page.getByRole('button', { name: '打开声音' }).click()
})

test('whoever opens a menu or drags something in the middle of a sentence goes on with it', async ({
  signIn,
}) => {
  const page = await signIn(lin)
  await enterRoom(page, HALL)
  await inputOf(page).click()
  const menu = page.getByRole('menu')
  const room = page.getByRole('button', { name: /^约局/ })
  for (const place of [room, rowOf(page, '当然可以').first().getByText('当然可以')]) {
    await place.click({ button: 'right' })
    await menu.waitFor()
    await page.keyboard.press('Escape')
    await page.keyboard.type('a ')
  }
  // This does nothing.
  await room.click({ button: 'middle' })
  const screenshots = page.getByRole('button', { name: '更多截图方式' })
  await screenshots.click()
  await menu.waitFor()
  await screenshots.click()
  await page.keyboard.type('b ')

  const group = page.getByRole('button', { name: '日常', exact: true })
  await group.click()
  await room.waitFor({ state: 'detached' })
  // What is selected there stays so, also from something else than a letter on.
  await page.keyboard.press('Control+A')
  await page.keyboard.press('Shift+Enter')
  await page.keyboard.type('b')
  await page.keyboard.press('Control+A')
  await group.click()
  await page.keyboard.type('a a b c ')

  const { x = 0, y = 0 } = (await room.boundingBox()) ?? {}
  await page.mouse.move(x + 40, y + 10)
  await page.mouse.down()
  // Where it can't stay.
  await page.mouse.move(x + 400, y + 20, { steps: 3 })
  await page.mouse.up()
  await page.keyboard.type('d ')

  await page.getByRole('button', { name: '关闭声音' }).hover()
  const volume = page.getByRole('slider', { name: '声音音量' })
  const { x: left = 0, y: top = 0, height = 0 } = (await volume.boundingBox()) ?? {}
  await page.mouse.move(left + 5, top + 5)
  await page.mouse.down()
  await page.mouse.move(left + 5, top + height + 20, { steps: 3 })
  await page.mouse.up()
  await page.getByRole('button', { name: '打开声音' }).waitFor()
  await page.keyboard.type('e ')
  expect(await inputOf(page).textContent()).toBe('a a b c d e ')
})

test('what a message moves below the resting pointer is clicked all the same', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enterRoom(page, HALL)
  const { hashUid } = await platform.control.account(lin)
  const come = (room: number) =>
    platform.control.postMessages(room, [
      { uid: ye, text: '@林间小鹿 到了', atUserList: [hashUid] },
    ])
  const clickWhileMoved = async (control: Locator, room: number, way = 0) => {
    await control.hover()
    const { x = 0, y = 0, width = 0, height = 0 } = (await control.boundingBox()) ?? {}
    await page.mouse.down()
    await come(room)
    await expect.poll(async () => (await control.boundingBox())?.y).not.toBe(y)
    await page.mouse.move(x + width / 2 + way, y + height / 2)
    await page.mouse.up()
  }
  await come(HALL)
  await rowOf(page, '到了').waitFor()
  const name = page.locator('#MessageList').getByRole('button', { name: '夜里写诗' }).last()
  const card = page.getByRole('dialog', { name: '用户卡片' })
  // Who leaves it before he lets go has thought better of it.
  await clickWhileMoved(name, HALL, 100)
  expect(await card.count()).toBe(0)
  await clickWhileMoved(name, HALL)
  await card.waitFor()

  // A room above gets another line.
  const group = page.getByRole('button', { name: '日常', exact: true })
  await clickWhileMoved(group, NOTICES)
  await page.getByRole('button', { name: /^约局/ }).waitFor({ state: 'detached' })
  await group.click()
})

test('a text is selected from a name or an emoji in it', async ({ signIn }) => {
  const page = await signIn(lin)
  await enterRoom(page, NOTICES)
  await inputOf(page).click()
  const row = rowOf(page, '这周由')
  const name = row.getByRole('button', { name: '@汽水' })
  const { x = 0, y = 0, width = 0 } = (await name.boundingBox()) ?? {}
  for (const [start, selected] of [
    [name, '） 带'],
    [row.getByAltText('[干杯]'), '人'],
  ] as const) {
    await start.hover({ force: true })
    await page.mouse.down()
    await page.mouse.move(x + width + 30, y + 10, { steps: 3 })
    await page.mouse.up()
    expect(await page.evaluate(() => String(getSelection()))).toContain(selected)
  }

  // After a link the sentence goes on where it was.
  await inputOf(page).click()
  for (const word of ['a ', 'b ', 'c ', 'd ']) {
    await page.keyboard.type(word)
    await rowOf(page, '路线和停车').getByRole('link').click()
  }
  expect(await inputOf(page).textContent()).toBe('a b c d ')
  await inputOf(page).blur()

  // A space presses no name again that was clicked while nobody wrote.
  const card = page.getByRole('dialog', { name: '用户卡片' })
  await name.click()
  await card.waitFor()
  await page.keyboard.press('Escape')
  await page.keyboard.press('Space')
  expect(await card.count()).toBe(0)
})

test('a refusal says why, and offers another try where that helps', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enterRoom(page, HALL)
  await write(page, '代练')
  await page.getByText('您的发言存在敏感内容').waitFor()
  expect(await page.getByText('点击重试').count()).toBe(0)

  await platform.control.refuseSend(10140, '')
  await write(page, '太快了')
  await page.getByText('发送过于频繁').waitFor()
  await page.getByText('点击重试').click()
  await page.getByText('是否重新发送该条信息?').waitFor()
  await page.getByRole('button', { name: '确认' }).click()
  await expect.poll(() => rowOf(page, '太快了').getAttribute('data-status')).toBe('success')
  expect(await rowOf(page, '太快了').count()).toBe(1)
})

test('whoever leaves a room before the answer finds there what became of his texts', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enterRoom(page, HALL)
  const refuse = await platform.control.hold('/local/im/send')
  await write(page, '代练')
  await enterRoom(page, NOTICES)
  await refuse()
  // By the answer to this one, that one's has come.
  await write(page, '公告稍后更新')
  await expect.poll(() => rowOf(page, '公告稍后更新').getAttribute('data-status')).toBe('success')
  await enterRoom(page, HALL)
  await rowOf(page, '代练').waitFor()
  await page.getByText('您的发言存在敏感内容').waitFor()

  const accept = await platform.control.hold('/local/im/send')
  await write(page, '我换个说法')
  await enterRoom(page, NOTICES)
  await enterRoom(page, HALL)
  await expect.poll(() => rowOf(page, '我换个说法').getAttribute('data-status')).toBe('unSend')
  await accept()
  await expect.poll(() => rowOf(page, '我换个说法').getAttribute('data-status')).toBe('success')
  expect(await rowOf(page, '代练').count()).toBe(0)
})

test('a lifted mute opens the bar, with the text that was begun', async ({ platform, signIn }) => {
  const page = await signIn(muted)
  await enterRoom(page, HALL)
  await page.getByText('您已被全局禁言').waitFor()
  expect(await inputOf(page).isVisible()).toBe(false)
  await platform.control.unmute(muted)
  await inputOf(page).click()
  await page.keyboard.type('我正想说')
  await platform.control.mute(muted)
  await page.getByText('您已被全局禁言').waitFor()
  await page.getByRole('button', { name: '我知道了' }).click()
  await page.keyboard.type('too ')
  await platform.control.unmute(muted)
  await expect.poll(() => inputOf(page).isVisible()).toBe(true)
  await page.keyboard.type('early')
  expect(await inputOf(page).textContent()).toBe('我正想说')
})

test('who has no phone number is asked for one after his first text', async ({ signIn }) => {
  const page = await signIn(phoneless)
  await enterRoom(page, HALL)
  await write(page, '大家好')
  await page.getByText('绑定手机号才可以发言').waitFor()
  await page.getByRole('button', { name: '立即绑定' }).waitFor()
})

test('whoever speaks with a side button of his mouse goes on writing, also over a framed page', async ({
  signIn,
}) => {
  const page = await signIn(lin)
  await enterRoom(page, NOTICES)
  await enterRoom(page, HALL)
  await inputOf(page).click()
  await page.keyboard.type('wait ')
  const browser = await page.context().newCDPSession(page)
  const speakOver = async (place: Locator) => {
    const { x = 0, y = 0 } = (await place.boundingBox()) ?? {}
    const button = { button: 'back', x: x + 20, y: y + 20, clickCount: 1 } as const
    await browser.send('Input.dispatchMouseEvent', { type: 'mousePressed', ...button })
    await browser.send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...button })
    await page.waitForTimeout(1000)
  }
  await speakOver(page.locator('#MessageList'))
  await page.keyboard.type('for me')
  await page.getByRole('button', { name: '私信' }).click()
  await page.frameLocator('[title=私信]').locator('body').click()
  await speakOver(page.locator('[title=私信]'))
  expect(await inputOf(page).textContent()).toBe('wait for me')
  await browser.detach()
})

test('slow mode counts down, and a text sent the moment it ends goes out', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(ye)
  await enterRoom(page, HALL)
  await platform.control.setSlowMode(HALL, 4)
  await page.getByText('慢速模式').waitFor()
  await write(page, '第一句')
  await page.getByText(/^00:0\d 后可发言$/).waitFor()
  await inputOf(page).waitFor()
  // Without a click: the caret is where it was.
  await page.keyboard.type('第二句')
  await page.keyboard.press('Enter')
  await expect.poll(() => rowOf(page, '第二句').getAttribute('data-status')).toBe('success')

  // Whoever comes back before his time reads meanwhile.
  await page.getByRole('button', { name: '约局' }).click()
  await rowOf(page, '算我一个').first().waitFor()
  await page.getByRole('button', { name: '闲聊大厅' }).click()
  await rowOf(page, '第二句').getByText('第二句').selectText()
  await inputOf(page).waitFor()
  expect(await page.evaluate(() => String(getSelection()))).toBe('第二句')
  await platform.control.setSlowMode(HALL, 0)
})

test('texts show their emoji, mentions, rooms, links and frames, and long ones fold', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enterRoom(page, NOTICES)
  const folded = rowOf(page, '桌游小屋的几条约定')
  const heightOf = async () => (await folded.boundingBox())?.height ?? 0
  const height = await heightOf()
  await folded.getByText('展开').click()
  expect(await heightOf()).toBeGreaterThan(height + 20)
  await folded.getByText('收起').click()
  await vi.waitFor(async () => expect(await heightOf()).toBe(height))

  const address = `https://a.example/?${'a'.repeat(3000)}`
  await platform.control.postMessages(NOTICES, [{ uid: admin, text: address }])
  const link = rowOf(page, 'https://a.example').locator('a')
  expect(await link.getAttribute('href')).toBe(address)

  // Enter sends what he goes on with, and opens no link once more.
  await inputOf(page).click()
  await page.locator('#MessageList a').first().click()
  await page.keyboard.type('x')
  expect(await inputOf(page).textContent()).toBe('x')

  await page.getByText('新人手册', { exact: true }).click()
  await page.frameLocator('iframe[title="iframe"]').getByText('第一次来').waitFor()
  await page.locator('iframe[title="iframe"] + button').click()
  await expect.poll(() => page.locator('iframe[title="iframe"]').count()).toBe(0)

  await page.getByRole('button', { name: '#约局' }).click()
  await expect
    .poll(() => page.evaluate(() => location.hash))
    .toBe('#/channel/6100001/7100003?source=10')
})

test('without an answer about the room the bar stays as it was; without the right it closes', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(ye)
  await enterRoom(page, HALL)
  await inputOf(page).click()
  const path = '/japi/channel/pc/v3/second/permission'
  const failed = page.waitForResponse(
    (response) => response.url().includes(path) && response.status() === 500,
  )
  await platform.control.failWithStatus(path, 500)
  const room = { firstChannelId: CHANNEL, secondChannelId: HALL }
  await platform.control.notify({ uid: ye }, EnumBizType.SubCNSendCD, room)
  await failed
  await page.keyboard.type('还能说话')
  await page.keyboard.press('Enter')
  await expect.poll(() => rowOf(page, '还能说话').getAttribute('data-status')).toBe('success')
  await enterRoom(page, NOTICES)
  await page.getByText('你没有权限在该子频道内发言').waitFor()
  expect(await inputOf(page).isVisible()).toBe(false)
})

test('a text names whom it has found, however quickly one types', async ({ platform, signIn }) => {
  const page = await signIn(lin)
  await enterRoom(page, HALL)
  const input = inputOf(page)
  await input.click()
  await page.keyboard.type('@')
  const entries = page.getByRole('option')
  // Only managers may call everybody.
  await expect.poll(() => entries.first().textContent()).toBe('全体成员')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('ArrowRight')
  const groups = page.getByRole('listbox', { name: '提及身份组' })
  await groups.getByRole('option').first().waitFor()
  await page.keyboard.press('ArrowLeft')
  await groups.waitFor({ state: 'detached' })

  await platform.control.delay('/japi/channel/pc/user/search', 1000)
  await page.keyboard.type('汽水')
  await page.keyboard.press('Enter')
  await expect.poll(() => input.textContent()).toBe('@汽水（教新手） ')
  await page.keyboard.type('#约')
  await page.keyboard.press('Enter')
  await expect.poll(() => input.textContent()).toBe('@汽水（教新手） #约局 ')

  // What names nobody is a text.
  await page.keyboard.type('a@b.com')
  await page.keyboard.press('Enter')
  await expect.poll(() => rowOf(page, 'a@b.com').getAttribute('data-status')).toBe('success')

  // The next user begins in this room, and is mentioned in the other.
  await enterRoom(page, NOTICES)
  await (await signIn(xia)).getByText('[有人@我]').first().waitFor()
})
