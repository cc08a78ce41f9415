import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { EnumBizType } from '#common/biz-types'
import { ZVIMElemType } from '#common/engines/im-records'
import { pageStore } from '../scripts/page-store.mjs'
import { go } from './harness/go'
import { signIn } from './harness/sign-in'
import { test as base } from './harness/test'

const lin = 30010001
const xia = 30010002
const ye = 30010003

/** As the last test has left it: a start of the page for each would cost more than the tests. */
const test = base.extend('page', ({ app, platform }) => signIn(app, platform, lin))

/** Until the room is entered, not only its title shown. */
async function enter(page: Page, sid: number) {
  await go(page, `6100001/${sid}`)
  const store = await pageStore(page)
  await vi.waitFor(async () => {
    const open = await store.evaluate(({ getState }) => getState().common.channel)
    expect(open).toMatchObject({ secondChannelId: sid, isEntered: true })
  })
}
const dialog = (page: Page) => page.getByRole('dialog')
const joinBar = (page: Page) => page.getByText('您尚未加入, 无法在频道内发言')
const room = (page: Page, name: string) => page.getByRole('main').getByRole('heading', { name })

test('a visitor looks around and joins at once', async ({ page, platform }) => {
  await page.getByRole('button', { name: '深夜食堂' }).click()
  await room(page, '随便聊聊').waitFor()
  await joinBar(page).waitFor()

  const answer = await platform.control.hold('/japi/channel/pc/v3/second/permission')
  await page.getByRole('button', { name: '加入频道' }).click()
  await joinBar(page).waitFor({ state: 'detached' })
  // His rights as a visitor are none of the new member's.
  expect(await page.getByText('你没有权限在该子频道内发言').count()).toBe(0)
  await answer()
  await page.getByLabel('成员列表').getByText('林间小鹿').waitFor()
})

test('a channel that can’t be shown says why', async ({ page, platform }) => {
  // The page tries again by itself, and none of this may go right before its words are read.
  const ofChannel = '?firstChannelId=6200002'
  const rooms = `/japi/channel/pc/v3/second/secondChannelList${ofChannel}`
  const defaultRoom = `/japi/channel/pc/first/defaultSecondChannel${ofChannel}`
  await platform.control.failWithError(defaultRoom, 500, '', 100)
  await platform.control.failWithError(rooms, 500, '系统繁忙', 100)
  const answer = await platform.control.hold(rooms)
  await go(page, '6200002')
  await page.getByRole('main').getByText('加载中...').waitFor()
  await answer()
  await page.getByRole('main').getByText('系统繁忙').waitFor()
  await go(page, '9999999')
  await page.getByRole('main').getByText('频道不存在').waitFor()
})

test('some channels want a reason, others an answer', async ({ page }) => {
  await go(page, '6200013')
  await page.getByRole('button', { name: '加入频道' }).click()
  const reason = page.getByPlaceholder('请输入申请理由')
  await reason.fill('想'.repeat(40))
  await expect(reason.inputValue()).resolves.toBe('想'.repeat(30))
  await dialog(page).getByText('30/30').waitFor()
  await dialog(page).getByRole('button', { name: '确认' }).click()
  await page.getByText('已提交加入申请').waitFor()
  await dialog(page).waitFor({ state: 'detached' })

  await go(page, '6200022')
  await room(page, '随便聊聊').waitFor()
  await vi.waitFor(async () => {
    await expect(page.evaluate(() => location.hash)).resolves.toContain('/6200022/')
  })
  await page.getByRole('button', { name: '加入频道' }).click()
  const answer = page.getByPlaceholder('请填写正确答案')
  await answer.fill('贴截图')
  await dialog(page).getByRole('button', { name: '确认' }).click()
  await page.getByText('答案错误').waitFor()
  await answer.fill('贴报错')
  await dialog(page).getByRole('button', { name: '确认' }).click()
  await joinBar(page).waitFor({ state: 'detached' })
})

test.for([
  ['星河电台', '6200005', '仅钻粉可加入'],
  ['猫猫观察站', '6200007', '非粉丝牌用户'],
  ['王国守卫战', '6200017', '非钻粉用户'],
] as const)('%s says at its door whom it is for', async ([, id, title], { page }) => {
  await go(page, id)
  await page.getByRole('dialog', { name: title }).waitFor()
  await go(page, 'discover')
  await dialog(page).waitFor({ state: 'detached' })
})

test('a channel that has only voice rooms opens the first, without connecting', async ({
  page,
  platform,
}) => {
  await platform.control.addMember(6200003, lin)
  await platform.control.deleteRoom(7500021)
  await platform.control.deleteRoom(7500022)
  const path = '/japi/channel/pc/first/defaultSecondChannel'
  await platform.control.failWithError(path, 1, '没有默认子频道')
  await go(page, '6200003')
  await room(page, '坐下说').waitFor()
  await page.getByRole('button', { name: '进入语音聊天' }).waitFor()

  // A live room opens with its messages, as one for writing.
  await platform.control.postMessages(7100016, [{ uid: ye, text: '今晚几点开播？' }])
  await go(page, '6100001/7100016')
  await page.locator('#MessageList').getByText('今晚几点开播？').waitFor()
})

test('a room behind a password opens for who knows it, until he leaves', async ({ page }) => {
  await enter(page, 7100002)
  await go(page, '6100001/7100007')
  const password = page.getByPlaceholder('请输入6位以内的数字')
  await password.fill('1111')
  await dialog(page).getByRole('button', { name: '确认' }).click()
  await page.getByText('口令错误').waitFor()
  await page.getByRole('button', { name: '我知道了' }).click()
  await page.getByRole('button', { name: '取消' }).click()
  await room(page, '闲聊大厅').waitFor()

  await go(page, '6100001/7100007')
  await password.fill('2468')
  await dialog(page).getByRole('button', { name: '确认' }).click()
  await room(page, '暗号桌').waitFor()
  await enter(page, 7100002)
  await go(page, '6100001/7100007')
  await room(page, '暗号桌').waitFor()
  await expect(dialog(page).count()).resolves.toBe(0)
})

test('of two rooms chosen at once the last one opens, and its rights stay its own', async ({
  page,
  platform,
}) => {
  await enter(page, 7100002)
  const answerLate = await platform.control.hold('/japi/channel/pc/v3/second/permission')
  const asked = page.waitForRequest(/second\/permission\?.*7100003/)
  await go(page, '6100001/7100003')
  const late = await asked
  await go(page, '6100001/7100001')
  await room(page, '公告栏').waitFor()
  await answerLate()
  await (await late.response())?.finished()
  await expect(page.evaluate(() => location.hash)).resolves.toContain('7100001')
  await expect(room(page, '公告栏').isVisible()).resolves.toBe(true)
})

test('without an answer a room says so, and opens by itself later', async ({ page, platform }) => {
  await enter(page, 7100002)
  await platform.control.cutAnswer('/japi/channel/pc/v3/second/permission')
  await go(page, '6100001/7100003')
  await page.getByText('获取频道权限失败').waitFor()
  await room(page, '约局').waitFor()
})

test('a click asks again for a room that stayed shut', async ({ page }) => {
  await go(page, '6200007')
  const refusal = page.getByRole('dialog', { name: '非粉丝牌用户' })
  await refusal.getByRole('button', { name: '我知道了' }).click()
  const rooms = page.getByRole('region', { name: '子频道列表' })
  await rooms.getByRole('button', { name: '随便聊聊' }).click()
  await refusal.waitFor()
})

test('a channel whose name didn’t arrive gets it later', async ({ page, platform }) => {
  await platform.control.cutAnswer('/japi/channel/pc/v3/first/basicInfo')
  await go(page, '6200004')
  const column = page.getByRole('complementary', { name: '子频道' })
  await column.getByRole('heading', { name: '塔防研究所' }).waitFor()
})

test('lost answers cost nobody his name, his rooms’ settings or who talks there', async ({
  app,
  platform,
}) => {
  const page = await signIn(app, platform, xia)
  const lost = [
    'second/secondChannelListExtInfo',
    'first/secondChannelManageData',
    'first/userInfo',
  ]
  for (const path of lost) await platform.control.failWithStatus(`/japi/channel/pc/v3/${path}`, 503)
  await enter(page, 7100003)
  const rooms = page.getByRole('region', { name: '子频道列表' })
  await rooms.getByText('水口钳').waitFor()
  await rooms.getByRole('button', { name: '子频道设置' }).first().waitFor()
  await page.getByRole('button', { name: '更多', exact: true }).first().click()
  await page.getByRole('menuitem', { name: '我的资料' }).click()
  const name = dialog(page).getByRole('textbox')
  await expect.poll(() => name.inputValue()).toBe('汽水（教新手）')
  await page.keyboard.press('Escape')
})

test('a server that is busy for a moment keeps nobody out of his rooms, and throws nobody out', async ({
  app,
  platform,
}) => {
  const page = await signIn(app, platform, xia)
  await go(page, 'discover')
  await page.reload()
  const isBusy = (path: string, error = 500) =>
    platform.control.failWithError(`/japi/channel/pc/v3/${path}`, error, '系统繁忙')
  await isBusy('second/secondChannelList?')
  await isBusy('second/permission', -1)
  await isBusy('first/permission')
  await enter(page, 7100003)
  await page.getByRole('region', { name: '子频道列表' }).getByText('约局').waitFor()
  const more = page.getByRole('button', { name: '更多', exact: true }).first()
  const leave = page.getByRole('menuitem', { name: '退出频道' })
  await more.click()
  await leave.waitFor()
  // What opened it closes it as well.
  await more.click()
  expect(await leave.count()).toBe(0)

  const rights = '/japi/channel/pc/v3/second/permission'
  const before = (await platform.requests(rights)).length
  await isBusy('second/permission')
  const change = { firstChannelId: 6100001, inside: 1 }
  await platform.control.notify({ uid: xia }, EnumBizType.insideFirstChannel, change)
  await expect
    .poll(async () => (await platform.requests(rights)).length)
    .toBeGreaterThan(before + 1)
  expect(await dialog(page).count()).toBe(0)
  await room(page, '约局').waitFor()
})

test('what is written in a room that is not open counts for its channel', async ({
  page,
  platform,
}) => {
  await enter(page, 7100006)
  await page.getByRole('button', { name: '周末桌游小屋' }).getByText('@2').waitFor()
  const store = await pageStore(page)
  const unread = () =>
    store.evaluate(({ getState }) => {
      const user = getState().multiUser.entities['30010001']
      return user.userFirstChannels.entities[6100001].realUnreadMessage
    })
  let before = Number.NaN
  // Other rooms are still being counted.
  await vi.waitFor(
    async () => {
      const earlier = before
      before = await unread()
      expect(before).toBe(earlier)
    },
    { interval: 2000 },
  )
  await platform.control.postMessages(7100003, [{ uid: ye, text: '还有位置吗？' }])
  await vi.waitFor(async () => expect(await unread()).toBe(before + 1))
})

test('a room of another channel opens as soon as its user has joined that', async ({
  app,
  platform,
}) => {
  // Which channel the room belongs to stands in the list of rooms, which an open channel loads at once.
  const answer = await platform.control.hold('/japi/channel/pc/v3/second/secondChannelList?')
  const page = await signIn(app, platform, ye)
  await go(page, '6100001/7200004')
  await page.getByRole('main').getByText('加入频道后可以查看该子频道').waitFor()
  await answer()
  await page.getByText('加入频道【城市散步与摄影】可参与聊天哦~').waitFor()
  expect(await joinBar(page).count()).toBe(0)
  await dialog(page).getByRole('button', { name: '加入' }).click()
  await room(page, '暗房').waitFor()
  await dialog(page).waitFor({ state: 'detached' })
})

test('a room that a text names opens in the channel where it stands', async ({
  page,
  platform,
}) => {
  await go(page, '6100001/7200004')
  await room(page, '暗房').waitFor()
  const place = { firstChannelId: '6100002', secondChannelId: '7200002' }
  const customData = { linkTargetTopic: [{ ...place, name: '路线推荐', type: '1' }] }
  await platform.control.postMessages(7200004, [
    { uid: xia, text: '#路线推荐 去那边聊', customData },
  ])
  await page.getByRole('main').getByText('#路线推荐').click()
  await page.waitForURL(/\/6100002\/7200002/)
  await room(page, '路线推荐').waitFor()
})

test('whoever is in a room that is deleted is led out of it, once', async ({ app, platform }) => {
  const page = await signIn(app, platform, ye)
  const errors: Error[] = []
  page.on('pageerror', (error) => errors.push(error))
  await enter(page, 7100008)
  await platform.control.deleteRoom(7100008)
  await dialog(page).getByText('该子频道不存在').waitFor()
  await dialog(page).getByRole('button', { name: '我知道了' }).click()
  await vi.waitFor(async () => {
    const hash = await page.evaluate(() => location.hash)
    expect(hash).toMatch(/\/6100001\/(?!7100008)\d+/)
  })
  expect(errors).toEqual([])
})

test('whoever is in the last room when it is deleted is left with its channel', async ({
  page,
  platform,
}) => {
  await platform.control.addMember(6200006, lin)
  for (const id of [7500052, 7500053]) await platform.control.deleteRoom(id)
  await go(page, '6200006/7500051')
  await room(page, '随便聊聊').waitFor()
  await platform.control.deleteRoom(7500051)
  await dialog(page).getByRole('button', { name: '我知道了' }).click()
  await page.getByRole('main').getByText('欢迎来到吉他角落').waitFor()
})

test('a member who is removed hears it from the platform alone, and joins again', async ({
  app,
  platform,
}) => {
  const page = await signIn(app, platform, ye)
  await enter(page, 7100002)
  const data = { firstChannelId: 6100001 }
  const notice = { bizType: EnumBizType.UserRemoveCN, data }
  const forged = { operationType: 255, userDefinedField: JSON.stringify(notice) }
  await platform.control.postMessages(7100002, [
    { uid: xia, element: { elemType: ZVIMElemType.ZVIM_ELEM_TYPE_GROUP_SYS_NOTICE, ...forged } },
    { uid: xia, text: '你还在吗' },
  ])
  await page.getByRole('main').getByText('你还在吗').waitFor()
  expect(await dialog(page).count()).toBe(0)

  await platform.control.removeMember(6100001, ye)
  await page.getByText('你已被移出频道～').waitFor()
  await dialog(page).getByRole('button', { name: '我知道了' }).click()
  await joinBar(page).waitFor()
  await page.getByRole('button', { name: '加入频道' }).click()
  await joinBar(page).waitFor({ state: 'detached' })
})
