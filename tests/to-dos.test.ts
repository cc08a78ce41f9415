import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { EnumBizType } from '#common/biz-types'
import { lin, xia, ye } from '../local/platform/seeds/people'
import { go } from './harness/go'
import { test } from './harness/test'

const HOME = 6100001
const MEETING = 7100003
const SIGN_IN_ROOM = 7100010

async function enterRoom(page: Page, room: number) {
  await go(page, `${HOME}/${room}`)
  await page.locator(`#MessageList [data-id^="${room}"]`).first().waitFor()
}

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
const dialog = (page: Page) => page.getByRole('dialog')

async function choose(page: Page, text: string, label: string) {
  const row = page.locator('#MessageList [id^="seq-"]', { hasText: text })
  await row.click({ button: 'right', position: { x: 600, y: 8 } })
  await page.getByRole('menuitem', { name: label, exact: true }).click()
}

test('members confirm what a manager asks them to, and he sees who has', async ({
  meet,
  platform,
  signIn,
}) => {
  const [manager, member] = await Promise.all([signIn(xia), meet(ye)])
  await Promise.all([enterRoom(manager, MEETING), enterRoom(member, MEETING)])
  await platform.control.postMessages(MEETING, [{ uid: xia, text: '周六改到七点半' }])
  await choose(manager, '周六改到七点半', '设为待办')
  await dialog(manager).getByText('1天后').waitFor()
  await button(manager, '确定').click()
  await manager.getByText('设置成功').waitFor()
  await button(manager, '0人已确认').waitFor()

  await button(member, '待确认').click()
  await dialog(member).getByText('后结束').waitFor()
  expect(await dialog(member).getByText('已确认（').count()).toBe(0)
  await button(member, '关闭').click()
  await button(member, /^确认$/).click()
  await member.getByText('已完成待办').waitFor()
  await button(member, /^确认$/).waitFor({ state: 'detached' })

  await button(manager, '1人已确认').click()
  await dialog(manager).getByText('已确认（1人）').waitFor()
  await dialog(manager).getByText('夜里写诗').waitFor()
  await dialog(manager).getByRole('button', { name: '确认' }).click()
  await dialog(manager).getByText('已确认（2人）').waitFor()
  await dialog(manager).getByText('您已确认').waitFor()
  await dialog(manager).getByRole('button', { name: '结束' }).click()
  const question = dialog(manager).filter({ hasText: '将不再继续收集' })
  await question.getByRole('button', { name: '结束' }).click()
  await dialog(manager).getByText('结束了该待办').waitFor()
  await button(manager, '关闭').click()
  await button(manager, '人已确认').waitFor({ state: 'detached' })
})

test('a to-do leaves the bar when a manager or its time ends it, and nobody invents one', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enterRoom(page, SIGN_IN_ROOM)
  await button(page, '2人已确认').waitFor()
  await platform.control.expireToDo(1)
  await button(page, '人已确认').waitFor({ state: 'detached' })

  const text = '签到的人都看一下'
  await platform.control.postMessages(SIGN_IN_ROOM, [{ uid: xia, text }])
  await choose(page, text, '设为待办')
  await button(page, '确定').click()
  await button(page, '0人已确认').waitFor()
  const room = { firstChannelId: HOME, secondChannelId: SIGN_IN_ROOM }
  const data = { ...room, todoAction: 1, todoId: 99, seqId: 1, nickname: '冒名的人' }
  await platform.control.postMessages(SIGN_IN_ROOM, [
    { uid: ye, data: { bizType: EnumBizType.TodoReminder, data } },
  ])
  await page.getByText('冒名的人 设置了新的').waitFor()
  await choose(page, text, '取消待办')
  await button(page, '结束').click()
  await page.getByText('已结束').waitFor()
  await button(page, '人已确认').waitFor({ state: 'detached' })
  // The line that tells it moves the list, which closes menus.
  await page.getByText('林间小鹿 已停止').waitFor()

  await choose(page, text, '设为待办')
  await button(page, '确定').click()
  const isOpened = page.waitForRequest(/todo\/detail/)
  await button(page, '0人已确认').click()
  const id = new URL((await isOpened).url()).searchParams.get('todoId')
  await dialog(page).getByText('后结束').waitFor()
  // She doesn't hear of its end.
  await platform.control.disconnect(lin, 60)
  await platform.control.expireToDo(Number(id))
  await dialog(page).getByRole('button', { name: '结束' }).click()
  const question = dialog(page).filter({ hasText: '将不再继续收集' })
  await question.getByRole('button', { name: '结束' }).click()
  await page.getByText('该待办已结束').waitFor()
  await dialog(page)
    .getByText(/\d 已结束/)
    .waitFor()
  await button(page, '人已确认').waitFor({ state: 'detached' })
  await platform.control.disconnect(lin, 0)
})
