import type { Locator, Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { EnumBizType } from '#common/biz-types'
import { go } from './harness/go'
import { signIn } from './harness/sign-in'
import { test as base } from './harness/test'

const lin = 30010001
const xia = 30010002
const everywhere = 30010016
const HOME = 6100001

/** As the last test has left it: a start of the page for each would cost more than the tests. */
const test = base.extend('page', ({ app, platform }) => signIn(app, platform, lin))

const address = (page: Page) => page.evaluate(() => location.hash)
const picture = (page: Page, name: string) =>
  page.getByRole('region', { name: '我的频道' }).getByRole('button', { name })
const rooms = (page: Page) => page.getByRole('region', { name: '子频道列表' })
const room = (page: Page, name: string) => rooms(page).getByRole('button', { name })
const title = (page: Page, name: string) =>
  page.getByRole('main').getByRole('heading', { name, exact: true })
const text = async (locator: Locator) => (await locator.innerText()).replace(/\s+/g, ' ')
const reads = (locator: Locator, expected: string | RegExp) =>
  vi.waitFor(async () => expect(await text(locator)).toMatch(expected))

test('channels and rooms say what waits in them', async ({ page }) => {
  await reads(picture(page, '周末桌游小屋'), /^@2$/)
  await reads(picture(page, '城市散步与摄影'), /^99\+$/)
  await picture(page, '周三读书夜').locator('[data-kind="1"]').waitFor()

  await picture(page, '周末桌游小屋').click()
  await reads(room(page, '签到处'), '签到处 1 [有待办] [@我签到领礼包] [有人@我]')
  await reads(room(page, '新朋友第一次来先看这一篇'), '[@所有人]')
  const crowded = rooms(page).locator('[data-sid="7100005"]')
  await reads(crowded, /^二号桌( \S+){5} 等5人$/)
  expect(await crowded.getByRole('listitem').count()).toBe(5)

  const weightOf = (name: string) =>
    room(page, name)
      .getByText(name, { exact: true })
      .evaluate((element) => Number(getComputedStyle(element).fontWeight))
  expect([await weightOf('约局'), await weightOf('签到处')]).toEqual([600, 400])
  await room(page, '约局').hover()
  await page.locator(':popover-open').getByText('约局').waitFor()
  await room(page, '约局').click()
  await title(page, '约局').waitFor()
  await vi.waitFor(async () => expect(await weightOf('约局')).toBe(400))
})

test('the keyboard walks through the rooms, with one stop for all', async ({ page }) => {
  await go(page, `${HOME}/7100001`)
  await room(page, '公告栏').focus()
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Tab')
  const focused = page.locator(':focus')
  expect(await focused.getAttribute('aria-label')).toBe('邀请他人')
  await page.keyboard.press('Shift+Tab')
  expect(await text(focused)).toContain('闲聊大厅')
  await page.keyboard.press('Enter')
  await title(page, '闲聊大厅').waitFor()
  await page.keyboard.press('End')
  await vi.waitFor(async () => expect(await text(focused)).toBe('往期活动'))
  await page.keyboard.press('Home')
  await vi.waitFor(async () => expect(await text(focused)).toContain('签到处'))
})

test('a hand that moves while it clicks drags nothing', async ({ page }) => {
  const group = room(page, '日常')
  // A slow machine may take it for a drag.
  await vi.waitFor(async () => {
    const { x, y } = await boxOf(page, '日常')
    await page.mouse.move(x + 40, y + 10)
    await page.mouse.down()
    await page.mouse.move(x + 46, y + 10)
    await page.mouse.up()
    expect(await group.getAttribute('aria-expanded')).toBe('false')
  })
  await group.click()
})

test('rooms and groups are dragged to another order; a refused one goes back', async ({
  page,
  platform,
}) => {
  await go(page, `${HOME}/7100001`)
  await title(page, '公告栏').waitFor()
  // Its editor takes the focus from what is being pressed, which ends a drag.
  await page.getByRole('textbox', { name: '消息' }).waitFor()
  // What waits for the user makes rows higher, and moves those below.
  await rooms(page).getByText('[有人@我]').waitFor()
  const saved: string[] = []
  page.on('requestfinished', (request) => {
    if (request.url().endsWith('/group/rank/edit')) saved.push(request.postData() ?? '')
  })
  await drag(page, '约局', '闲聊大厅')
  await drag(page, '管理室', '闲聊大厅')
  await drag(page, '语音房', '日常')
  const order = () => text(rooms(page))
  const moved = /语音房 一号桌.*日常 约局.* 管理室/
  await vi.waitFor(async () => expect(await order()).toMatch(moved))
  const lastOf = (text = '') => JSON.parse(new URLSearchParams(text).get('groupList') ?? '[]')
  await vi.waitFor(() => expect(lastOf(saved.at(-1))[2]?.groupName).toBe('语音房'))
  const groups = lastOf(saved.at(-1))
  const guides = groups.find(({ groupName }: { groupName: string }) => groupName === '攻略')
  expect(
    guides.secondChannelList.map((each: { secondChannelId: number }) => each.secondChannelId),
  ).toEqual([7100012, 7100013, 7100014, 7100015])

  const before = saved.length
  await platform.control.failWithError('/japi/channel/pc/group/rank/edit', 500, '系统繁忙')
  await drag(page, '签到处', '公告栏', 'after')
  await vi.waitFor(() => expect(saved.length).toBeGreaterThan(before))
  await vi.waitFor(async () => expect(await order()).toMatch(/^签到处/))
})

test('a room that is dropped below the list becomes its last', async ({ app, platform }) => {
  const page = await signIn(app, platform, xia)
  await go(page, '6100002/7200001')
  await page.getByRole('textbox', { name: '消息' }).waitFor()
  const list = await rooms(page).boundingBox()
  if (!list) throw new Error('There are no rooms')
  await drag(page, '随手拍', { ...list, y: list.y + list.height - 20, height: 10 })
  await reads(rooms(page), /语音房 边走边聊 随手拍$/)
})

async function drag(
  page: Page,
  name: string,
  target: string | Awaited<ReturnType<typeof boxOf>>,
  half: 'before' | 'after' = 'before',
) {
  const from = await boxOf(page, name)
  const to = typeof target === 'string' ? await boxOf(page, target) : target
  const x = from.x + 40
  await page.mouse.move(x, from.y + from.height / 2)
  await page.mouse.down()
  await page.mouse.move(x, from.y + from.height / 2 + 4)
  const y = to.y + to.height * (half === 'before' ? 0.2 : 0.8)
  await page.mouse.move(x, y, { steps: 3 })
  await page.mouse.up()
}

async function boxOf(page: Page, name: string) {
  const box = await room(page, name).boundingBox()
  if (!box) throw new Error(`${name} is not drawn`)
  return box
}

test('a voice room shows who comes and goes; late news of them change nothing', async ({
  page,
  platform,
}) => {
  await go(page, `${HOME}/7100001`)
  const row = rooms(page).locator('[data-sid="7100018"]')
  await row.scrollIntoViewIfNeeded()
  const person = { uid: xia, nickname: '夏天的汽水', avatar: '', voiceStatus: 0 }
  const place = { firstChannelId: HOME, secondChannelId: 7100018 }
  const came = { total: 1, lastUserInfos: [person], userInfo: person }
  const tell = (type: EnumBizType, time: number, voiceUserInfo: object) =>
    platform.control.notify({ uid: lin }, type, { ...place, time, voiceUserInfo })
  await tell(EnumBizType.VoiceUserListChanged, 10, came)
  await reads(row, '三号桌 夏天的汽水')
  await tell(EnumBizType.VoiceUserOut, 20, { total: 0, lastUserInfos: [], uid: xia })
  await reads(row, /^三号桌$/)
  await tell(EnumBizType.VoiceUserListChanged, 15, came)
  await tell(EnumBizType.VoiceUserListChanged, 30, {
    ...came,
    lastUserInfos: [{ ...person, nickname: '汽水回来了' }],
  })
  await reads(row, '三号桌 汽水回来了')
})

test('a link brings friends into a room, from members and visitors', async ({ page, platform }) => {
  const dialog = page.getByRole('dialog')
  const invite = async (sid: number) => {
    const row = rooms(page).locator(`[data-sid="${sid}"]`)
    await row.hover()
    await row.getByRole('button', { name: '邀请他人' }).click()
  }
  const link = async () => {
    await vi.waitFor(async () =>
      expect(await dialog.locator('output').innerText()).toMatch(/^http/),
    )
    return dialog.locator('output').innerText()
  }
  await go(page, `${HOME}/7100001`)
  await invite(7100004)
  await dialog.getByText('邀请好友加入【一号桌】(来自周末桌游小屋)').waitFor()
  const shared = await link()
  expect(shared).toBe(
    `${platform.addresses.main}/pages/voice-channel-share?fid=${HOME}&sid=7100004`,
  )
  expect(await (await fetch(shared)).text()).toContain('周末桌游小屋')
  await dialog.getByRole('button', { name: '复制' }).click()
  await page.getByText('已复制').waitFor()
  await page.keyboard.press('Escape')

  await platform.control.failWithError('/japi/channel/pc/share/baseInfo', 500, '系统繁忙')
  await invite(7100001)
  await dialog.getByText('获取分享参数失败, 请稍后再试').waitFor()
  expect(await dialog.getByRole('button', { name: '复制' }).isDisabled()).toBe(true)

  // It is about the channel that was open.
  await go(page, '6200001/7500001')
  await dialog.waitFor({ state: 'detached' })
  await title(page, '随便聊聊').waitFor()
  await invite(7500001)
  expect(await link()).toContain('sid=7500001')
})

test('everything in a channel is marked read at once, and stays so', async ({ page, platform }) => {
  const badgeOf = (name: string) => picture(page, name).locator('[data-kind]')
  const done = page.getByText('全部设为已读成功')
  for (const [name, open, heading, unread] of [
    ['周末桌游小屋', `${HOME}/7100001`, '公告栏', 7100002],
    // Its chat has another client, which can't mark a whole channel.
    ['周三读书夜', '6100003/7300002', '摘抄本', 7300001],
  ] as const) {
    await go(page, open)
    // Until then the button is that of the last channel.
    await title(page, heading).waitFor()
    await platform.control.postMessages(unread, [{ uid: xia, text: '有人在吗？' }])
    await badgeOf(name).waitFor()
    await page.getByRole('button', { name: '全部设为已读' }).click()
    await done.waitFor()
    await badgeOf(name).waitFor({ state: 'detached' })
    await done.waitFor({ state: 'detached' })
  }
  await page.reload()
  await platform.control.postMessages(7100003, [{ uid: xia, text: '今晚还有位置吗？' }])
  await reads(badgeOf('周末桌游小屋'), /^1$/)
  expect(await badgeOf('周三读书夜').count()).toBe(0)
})

test('the newest choice wins, and a double click on a chat room is none', async ({
  page,
  platform,
}) => {
  await go(page, `${HOME}/7100010`)
  await title(page, '签到处').waitFor()
  await vi.waitFor(async () => {
    const presence = await platform.control.presence(lin)
    expect(presence?.openTopicId).toContain('7100010')
  })
  const changed = await watchRooms(page)
  await room(page, '管理室').dblclick()
  // What it says while it is closed would push the others away from a second click.
  expect(await changed()).not.toContain('7100010')
  await room(page, '临时桌').click()
  await picture(page, '周三读书夜').click()
  await vi.waitFor(async () => expect(await address(page)).toContain('/6100003/'))
  await page.waitForTimeout(400)
  expect(await address(page)).toContain('/6100003/')

  await page.getByRole('button', { name: '发现' }).click()
  await vi.waitFor(async () => {
    expect((await platform.control.presence(lin))?.openTopicId).toBe('')
  })
})

test('channels come in pages; those that were left elsewhere go, and joined ones come', async ({
  app,
  page,
  platform,
}) => {
  const asked: (string | null)[] = []
  page.on('request', (request) => {
    const url = new URL(request.url())
    if (url.pathname.endsWith('/v3/first/list')) asked.push(url.searchParams.get('current'))
  })
  const list = page.getByRole('region', { name: '我的频道' })
  const scrollToEnd = async () => {
    await signIn(app, platform, everywhere)
    await vi.waitFor(async () => {
      await list.evaluate((element) => element.scrollTo(0, element.scrollHeight))
      await picture(page, '手账与贴纸').waitFor({ timeout: 500 })
      expect(new Set(asked)).toEqual(new Set(['1', '2']))
    })
  }
  await scrollToEnd()
  await picture(page, '棋类茶馆').waitFor()

  await signIn(app, platform, lin)
  await platform.control.removeMember(6200025, everywhere)
  asked.length = 0
  await scrollToEnd()
  await picture(page, '棋类茶馆').waitFor({ state: 'detached' })

  await platform.control.addMember(6200025, everywhere)
  await list.evaluate((element) => element.scrollTo(0, 0))
  await picture(page, '棋类茶馆').waitFor()
})

test('a message changes its own row, and no other room', async ({ app, platform }) => {
  const page = await signIn(app, platform, everywhere)
  await go(page, '6100004/7600001')
  const write = (text: string) => platform.control.postMessages(7600003, [{ uid: 30010004, text }])
  const row = rooms(page).locator('[data-sid="7600003"]')
  await write('第一条')
  await reads(row, '1层3号 1')
  // Rows learn what their user may do with them once his rights are known.
  await row.getByLabel('子频道设置').waitFor({ state: 'attached' })
  const changed = await watchRooms(page, { characterData: true, attributes: true })
  for (const text of ['第二条', '第三条', '第四条']) await write(text)
  await reads(row, '1层3号 4')
  // Counts are made up every second.
  await page.waitForTimeout(1500)
  expect(await changed()).toEqual(['7600003'])
})

test('the row of the room that opens comes into view, and stays where its reader scrolls it', async ({
  app,
  platform,
}) => {
  const page = await signIn(app, platform, everywhere)
  const isInView = (sid: number) =>
    rooms(page).evaluate((list, sid) => {
      const [row, view] = [list.querySelector(`[data-sid="${sid}"]`), list.getBoundingClientRect()]
      const { top = 0, bottom = 0 } = row?.getBoundingClientRect() ?? {}
      return bottom > 0 && top >= view.top - 1 && bottom <= view.bottom + 1
    }, sid)
  for (const sid of [7600900, 7600100]) {
    await go(page, `6100004/${sid}`)
    await vi.waitFor(async () => expect(await isInView(sid)).toBe(true))
  }
  await rooms(page).evaluate((list) => list.scrollTo(0, 0))
  await platform.control.postMessages(7600003, [{ uid: 30010004, text: '有人吗' }])
  await reads(rooms(page).locator('[data-sid="7600003"]'), /^1层3号 \d+$/)
  expect(await isInView(7600100)).toBe(false)
})

/** Gives the rooms whose rows have changed since. */
async function watchRooms(page: Page, kinds: MutationObserverInit = {}) {
  const changes = await rooms(page).evaluateHandle((list, kinds) => {
    const places = new Set<string>()
    const watch = new MutationObserver((records) => {
      for (const { target } of records) {
        const element = target instanceof Element ? target : target.parentElement
        const place = element?.closest<HTMLElement>('[data-sid]')
        places.add(place?.dataset.sid ?? String(element?.className))
      }
    })
    watch.observe(list, { subtree: true, childList: true, ...kinds })
    return places
  }, kinds)
  return () => changes.evaluate((places) => [...places])
}

test('after a restart the rooms stand there before the servers answer', async ({
  app,
  platform,
}) => {
  const page = await signIn(app, platform, everywhere)
  await go(page, `${HOME}/7100001`)
  await room(page, '日常').click()
  await room(page, '约局').waitFor({ state: 'detached' })

  await platform.control.delay('/japi/channel/pc/v3', 60_000, 20)
  await app.restart()
  const restarted = await app.window('mainWindow')
  await picture(restarted, '周末桌游小屋').waitFor()
  await room(restarted, '日常').waitFor()
  expect(await room(restarted, '约局').count()).toBe(0)
})
