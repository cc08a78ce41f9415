import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { EnumBizType } from '#common/biz-types'
import { UiohookKey } from '#common/engines/input'
import { KickType } from '#common/voice/signalling/schema.js'
import { lin, xia, ye } from '../local/platform/seeds/people'
import { loadModule } from '../scripts/page-module.mjs'
import type { Application } from './harness/application'
import type * as Ear from './harness/ear'
import { go } from './harness/go'
import { test } from './harness/test'

declare const ear: typeof Ear

const HOME = 6100001
const HALL = 7100002
const FIRST_TABLE = 7100004
const SECOND_TABLE = 7100005
const THIRD_TABLE = 7100018
/** Longer than the pauses between the beeps of the browser's microphone. */
const SILENCE_MS = 1500

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/** In the console; the user's own card has the same ones. */
const voiceSwitch = (page: Page, name: string) =>
  page.getByRole('region', { name: '语音', exact: true }).getByRole('button', { name, exact: true })
const row = (page: Page, room: number) => page.locator(`[data-sid="${room}"]`)
const isConnected = (page: Page) => page.getByText('语音已连接').waitFor()

async function open(page: Page, room: number) {
  await go(page, `${HOME}/${room}`)
  await button(page, '进入语音聊天').waitFor()
}

async function enter(page: Page, room: number) {
  await open(page, room)
  await button(page, '进入语音聊天').click()
  await isConnected(page)
}

/** Whatever an earlier test has left. */
async function speakFreely(page: Page) {
  await page.getByRole('button', { name: /^(按住F2说话|自由发言)$/ }).click()
  await page.getByRole('menuitemradio', { name: '自由发言' }).click()
}

const engineWindows = (app: Application) =>
  app.host(({ electron }) => {
    const addresses = electron.BrowserWindow.getAllWindows().map(({ webContents }) =>
      webContents.getURL(),
    )
    return addresses.filter((address) => address.endsWith('/voice-engine')).length
  })

async function enginePage(page: Page): Promise<Page> {
  const engine = page
    .context()
    .pages()
    .find((other) => other.url().endsWith('/voice-engine'))
  if (!engine) throw new Error('There is no voice engine')
  await loadModule(engine, 'tests/harness/ear.ts', 'ear')
  return engine
}

const hears = (engine: Page) =>
  vi.waitFor(async () => expect(await engine.evaluate(() => ear.silence())).toBeLessThan(500))
const hearsNothing = (engine: Page) =>
  vi.waitFor(async () =>
    expect(await engine.evaluate(() => ear.silence())).toBeGreaterThan(SILENCE_MS),
  )

test('one click leads into a conversation, and one out of it', async ({
  app,
  meet,
  platform,
  signIn,
}) => {
  const [page, other] = [await signIn(lin), await meet(ye)]
  await enter(other, FIRST_TABLE)
  await open(page, FIRST_TABLE)
  await page.getByRole('listitem', { name: '夜里写诗' }).waitFor()
  const openDoor = await platform.control.hold('/japi/channel/pc/v3/second/permission')
  await button(page, '进入语音聊天').click()
  await page.getByText('连接中...').waitFor()
  await button(page, '挂断').click()
  await button(page, '进入语音聊天').waitFor()
  await openDoor()

  const asked: string[] = []
  page.on('request', (request) => {
    const [, path] = /(second\/permission|voice\/info|setUserMute)/.exec(request.url()) ?? []
    if (path && request.method() !== 'OPTIONS')
      asked.push(`${path} ${/type=\d/.exec(request.postData() ?? '') ?? ''}`)
  })
  await button(page, '进入语音聊天').click()
  await isConnected(page)
  await vi.waitFor(() => {
    // What the room itself has asked may still be on its way.
    const first = asked.indexOf('second/permission ')
    const steps = ['second/permission ', 'voice/info ', 'setUserMute type=2']
    expect(asked.slice(first, first + 3)).toEqual(steps)
  })

  for (const each of [page, other]) {
    const people = row(each, FIRST_TABLE)
    await people.getByText('林间小鹿').waitFor()
    await people.getByText('夜里写诗').waitFor()
    const delay = each.getByText(/^\d+ms$/)
    expect(Number.parseInt(await delay.innerText(), 10)).toBeLessThan(100)
  }

  // What is pressed to talk must not be written.
  const input = page.getByRole('textbox', { name: '消息' })
  await input.waitFor()
  expect(await input.evaluate((field) => field.contains(document.activeElement))).toBe(false)

  // Nobody is heard who doesn't hold the key, or has his microphone closed.
  const listener = await enginePage(other)
  const key = { keycode: UiohookKey.F2 }
  await button(page, '按住F2说话').waitFor()
  await voiceSwitch(page, '打开麦克风').click()
  await app.feedInput('keydown', key)
  await hears(listener)
  await app.feedInput('keyup', key)
  await hearsNothing(listener)
  await speakFreely(page)
  await hears(listener)
  await voiceSwitch(page, '关闭麦克风').click()
  await hearsNothing(listener)

  await button(page, '退出语音子频道').click()
  await button(page, '进入语音聊天').waitFor()
  await row(other, FIRST_TABLE).getByText('林间小鹿').waitFor({ state: 'detached' })
  await vi.waitFor(async () => expect(await engineWindows(app)).toBe(0))
})

test('a volume follows the wheel and the keys', async ({ signIn }) => {
  const page = await signIn(lin)
  await go(page, `${HOME}/${FIRST_TABLE}`)
  const volume = page.getByRole('slider', { name: '声音音量' })
  /** Once the pointer comes back, only what was taken over is still there. */
  async function comeBack() {
    await page.getByRole('heading', { name: '一号桌' }).hover()
    await volume.waitFor({ state: 'detached' })
    await voiceSwitch(page, '关闭声音').hover()
    return volume.inputValue()
  }
  await comeBack()
  await page.mouse.wheel(0, -100)
  expect(await comeBack()).toBe('99')
  await volume.press('PageDown')
  expect(await comeBack()).toBe('89')
  await volume.press('End')
  expect(await comeBack()).toBe('100')
  // From silence the same keys lead back.
  await volume.press('Home')
  await voiceSwitch(page, '打开声音').waitFor()
  await page.keyboard.press('End')
  expect(await comeBack()).toBe('100')

  // Whoever closes his microphone while he still turns the wheel finds his volume again.
  await voiceSwitch(page, '打开麦克风').click()
  await voiceSwitch(page, '关闭麦克风').evaluate((microphone: HTMLElement) => {
    microphone.dispatchEvent(new WheelEvent('wheel', { deltaY: -100, bubbles: true }))
    microphone.click()
  })
  await comeBack()
  await voiceSwitch(page, '打开麦克风').click()
  expect(await page.getByRole('slider', { name: '麦克风音量' }).inputValue()).toBe('60')
})

test('from one room into another over a question, and out of it by others', async ({
  app,
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enter(page, FIRST_TABLE)
  const table = row(page, SECOND_TABLE).getByRole('button').first()
  await table.dblclick()
  const question = page.getByText('是否离开当前语音子频道，前往新的语音子频道？')
  await question.waitFor()
  await button(page, '取消').click()
  await question.waitFor({ state: 'detached' })
  await page.getByText('周末桌游小屋/一号桌').waitFor()
  await button(page, '进入语音聊天').click()
  await button(page, '确定').click()
  await page.getByText('周末桌游小屋/二号桌').waitFor()
  await isConnected(page)
  expect(await engineWindows(app)).toBe(1)

  const base_info = { user_id: lin, room_id: SECOND_TABLE }
  await platform.control.tellVoice(lin, 'kick_event', { base_info, kt: KickType.KT_FORCE_USER })
  await page.getByRole('dialog').getByText('你已被踢出语音频道').waitFor()
  await button(page, '我知道了').click()
  await vi.waitFor(async () => expect(await engineWindows(app)).toBe(0))

  await button(page, '进入语音聊天').click()
  await isConnected(page)
  const stopAgents = (seconds: number) =>
    Promise.all([0, 1, 2, 3].map((place) => platform.control.stopAgent(place, seconds)))
  await stopAgents(60)
  await page.getByText('网络异常，连接已断开').waitFor()
  await stopAgents(0)
  expect(await page.getByText('网络异常，连接已断开').count()).toBe(1)
  await vi.waitFor(async () => expect(await engineWindows(app)).toBe(0))

  // Who talks in a room that is deleted is out of it before he has confirmed that he knows.
  await enter(page, THIRD_TABLE)
  await platform.control.deleteRoom(THIRD_TABLE)
  await page.getByRole('dialog').getByText('该子频道不存在').waitFor()
  await vi.waitFor(async () => expect(await engineWindows(app)).toBe(0))

  // On his way out it becomes no room for writing, which would ask for a lot.
  const asked: string[] = []
  page.on('request', (request) => asked.push(request.url()))
  await button(page, '我知道了').click()
  await page.waitForURL((url) => !url.hash.includes(String(THIRD_TABLE)))
  expect(asked.filter((url) => url.includes(`secondChannelId=${THIRD_TABLE}&pcAudio=0`))).toEqual(
    [],
  )
})

test('whoever speaks is heard, though his line and that of his listener break meanwhile', async ({
  meet,
  platform,
  signIn,
}) => {
  const [page, other] = [await signIn(lin), await meet(ye)]
  await enter(other, FIRST_TABLE)
  await open(page, FIRST_TABLE)
  await platform.control.disconnect(ye, 6)
  await button(page, '进入语音聊天').click()
  await isConnected(page)
  await speakFreely(page)
  await platform.control.disconnect(lin, 6)
  await voiceSwitch(page, '打开麦克风').click()
  await hears(await enginePage(other))
  await isConnected(page)
})

test('whoever goes on at another computer is heard at this one no more', async ({
  app,
  meet,
  signIn,
}) => {
  const page = await signIn(lin)
  await enter(page, FIRST_TABLE)
  await meet(lin)
  await page.getByText('你已在其他电脑上使用频道，聊天服务已断开。').waitFor()
  await vi.waitFor(async () => expect(await engineWindows(app)).toBe(0))
})

test('what managers decide reaches whoever talks, and the console stays with him', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await enter(page, FIRST_TABLE)
  const tell = (type: EnumBizType, data: object) =>
    platform.control.notify({ uid: lin }, type, {
      firstChannelId: HOME,
      secondChannelId: FIRST_TABLE,
      time: Date.now(),
      ...data,
    })
  await tell(EnumBizType.VoiceUserStatusChanged, { voiceControlStatus: 1, toast: '先听一会儿' })
  await page.getByRole('dialog').getByText('先听一会儿').waitFor()
  await button(page, '我知道了').click()
  await voiceSwitch(page, '被管理员闭麦中').click()
  await page.getByText('你已被管理员闭麦，如需解除请联系管理员').waitFor()
  await tell(EnumBizType.VoiceStatusChanged, { status: 1 })
  await page.getByText('语音频道已全员开麦').waitFor()
  await voiceSwitch(page, '打开麦克风').waitFor()

  await tell(EnumBizType.ModeChannelType, { channelType: 2 })
  await page.getByText('当前模式已切换为组队模式').waitFor()
  await tell(EnumBizType.VoiceGroupLeaveMicro, { uid: lin, leaveType: 1 })
  await page.getByText('您已被移下麦位').waitFor()
  await voiceSwitch(page, '申请上麦后可说话').waitFor()
  await tell(EnumBizType.VoiceGroupInvite, { secondChannelId: SECOND_TABLE, nickname: '夜里写诗' })
  await page.getByText('夜里写诗 邀请您上麦').waitFor()
  await page.getByRole('dialog').getByRole('button', { name: '关闭' }).click()

  await go(page, 'discover')
  await button(page, '退出语音子频道').click()
  await page.getByRole('region', { name: '语音' }).waitFor({ state: 'hidden' })
})

test('on a computer whose clock is ahead, what one has read there is there again', async ({
  signIn,
}) => {
  const page = await signIn(lin)
  const browser = await page.context().newCDPSession(page)
  await browser.send('Page.enable')
  await browser.send('Page.addScriptToEvaluateOnNewDocument', {
    source: `Date = class extends Date {
      constructor(...values) { super(...(values.length > 0 ? values : [Date.now()])) }
      static now() { return super.now() + 5 * 60_000 }
    }`,
  })
  await page.reload()
  await enter(page, FIRST_TABLE)
  await page.getByRole('textbox', { name: '消息' }).click()
  await page.keyboard.type('几点开始')
  await page.keyboard.press('Enter')
  const row = page.locator('#MessageList [data-status=success]', { hasText: '几点开始' })
  const time = await row.getAttribute('data-time')
  await go(page, `${HOME}/7100002`)
  await page.getByRole('heading', { name: '闲聊大厅' }).waitFor()
  await row.waitFor({ state: 'detached' })
  await go(page, `${HOME}/${FIRST_TABLE}`)
  expect(await row.getAttribute('data-time')).toBe(time)
  await browser.detach()
})

test('the stage shows who speaks, and the chat beside it what was written since one came', async ({
  meet,
  platform,
  signIn,
}) => {
  const [page, other] = [await signIn(lin), await meet(ye)]
  await enter(other, FIRST_TABLE)
  const time = Date.now() - 2000
  await platform.control.postMessages(FIRST_TABLE, [{ uid: ye, text: '早到的人', time }])
  await other.locator('#MessageList').getByText('早到的人').waitFor()
  await enter(page, FIRST_TABLE)
  await other.getByRole('textbox', { name: '消息' }).click()
  await other.keyboard.type('现在开始')
  await other.keyboard.press('Enter')
  const chat = page.locator('#MessageList')
  await chat.getByText('现在开始').waitFor()
  expect(await chat.getByText('早到的人').count()).toBe(0)

  const message = page.getByRole('textbox', { name: '消息' })
  await message.click()
  await page.keyboard.type('@夜里')
  const people = page.getByRole('listbox', { name: '提及成员' }).getByRole('option')
  await vi.waitFor(async () =>
    expect(await people.allInnerTexts()).toEqual(['全体成员', '夜里写诗']),
  )
  await people.last().click()
  await page.keyboard.press('Enter')
  await other.locator('#MessageList').getByText('@夜里写诗').waitFor()

  const speaker = page.getByRole('listitem', { name: '夜里写诗' })
  await speaker.getByRole('img', { name: '闭麦中' }).waitFor()
  await speakFreely(other)
  await voiceSwitch(other, '打开麦克风').click()
  await speaker.getByRole('img', { name: '说话中' }).waitFor()

  const handle = button(page, '聊天区')
  const isBesideStage = await handle.evaluate((handle) => {
    const stage = document.querySelector('[aria-label="语音成员"]')?.getBoundingClientRect()
    return stage && stage.right <= handle.getBoundingClientRect().left
  })
  expect(isBesideStage).toBe(true)

  await button(page, '退出语音子频道').click()
  await button(page, '进入语音聊天').waitFor()
  await go(page, `${HOME}/${HALL}`)
  await platform.control.postMessages(FIRST_TABLE, [{ uid: ye, text: '还有一句' }])
  await open(page, FIRST_TABLE)
  await chat.getByText('还有一句').waitFor()
  expect(await chat.getByText('现在开始').count()).toBe(0)

  await handle.click()
  await page.reload()
  await handle.waitFor()
  expect(await handle.getAttribute('aria-expanded')).toBe('false')
})

test('in team mode one speaks from a seat, which whoever leads the room gives and takes', async ({
  meet,
  platform,
  signIn,
}) => {
  const [page, other] = [await signIn(lin), await meet(ye)]
  await enter(page, SECOND_TABLE)
  await button(page, '自由模式').hover()
  await page.getByRole('menuitem', { name: '组队模式' }).click()
  await button(page, '切换').click()
  await button(page, '组队模式').waitFor()
  await button(page, '下麦').waitFor()

  await enter(other, SECOND_TABLE)
  await voiceSwitch(other, '申请上麦后可说话').click()
  await other.getByText('当前模式需申请上麦才可说话哦').waitFor()
  await button(other, '申请上麦').click()
  await button(other, '取消申请').click()
  await button(other, '申请上麦').click()
  await button(page, '上麦申请(1)').hover()
  await page
    .getByRole('listitem', { name: '夜里写诗' })
    .getByRole('button', { name: '通过' })
    .dblclick()
  await other.getByText('你的上麦申请已通过。').waitFor()
  await button(other, '下麦').waitFor()
  const agreements = await platform.requests('/japi/channel/pc/audio/mic/agree')
  expect(agreements.filter(({ method }) => method === 'POST')).toHaveLength(1)
  await speakFreely(other)
  await voiceSwitch(other, '打开麦克风').click()
  const listener = await enginePage(page)
  await hears(listener)

  const speaker = page
    .getByRole('list', { name: '语音成员' })
    .getByRole('listitem', { name: '夜里写诗' })
  await speaker.hover()
  await speaker.getByRole('button', { name: '更多' }).click()
  await page.getByRole('menuitemcheckbox', { name: '听TA说话' }).click()
  await hearsNothing(listener)
  await page.keyboard.press('Escape')
  await button(page, '不听TA说话').click()
  await hears(listener)

  await button(page, '子频道管理').hover()
  await page.getByRole('menuitem', { name: '全员闭麦' }).click()
  await button(page, '确定').click()
  for (const each of [page, other]) await each.getByText('语音频道已全员闭麦').waitFor()
  await hearsNothing(listener)
  await voiceSwitch(other, '全员闭麦中').waitFor()
})

test('in a room of another channel one sees who comes, and talks as long as one belongs there', async ({
  meet,
  platform,
  signIn,
}) => {
  const [page, other] = [await signIn(lin), await meet(xia)]
  // The same room, once where it is linked in and once at home.
  for (const [each, channel] of [
    [page, 6100003],
    [other, 6100002],
  ] as const) {
    await go(each, `${channel}/7200003`)
    await button(each, '进入语音聊天').click()
    await isConnected(each)
  }
  await page.getByRole('listitem', { name: '夏天的汽水' }).waitFor()
  await platform.control.removeMember(6100002, lin)
  await page.getByText('你已被移出频道～').waitFor()
  await page.getByText('语音已连接').waitFor({ state: 'detached' })
})
