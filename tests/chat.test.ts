import { readFile } from 'node:fs/promises'
import { chunk } from 'es-toolkit'
import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { topicIdOf } from '../local/platform/im/ids'
import { lin, xia, ye } from '../local/platform/seeds/people'
import type { ImMessage } from '../src/im/im-records'
import type { TimServices } from '../src/im/tim-services'
import { startApplication } from './harness/application'
import { go } from './harness/go'
import type { Platform } from './harness/platform'
import { signIn } from './harness/sign-in'
import { test as base } from './harness/test'

declare const __im: TimServices

declare global {
  var received: ImMessage[]
  var files: File[]
}

type Place = [fid: number, sid: number]

/** A sub-channel of the native engine and one of the web client. */
const HALL: Place = [6100001, 7100002]
const READING: Place = [6100003, 7300001]

const SIGNATURES = '/japi/channel/pc/user/bjSign'
const SAVING = '/pcgapi/ordnc/messaging/usermanager/upload/saveVideo'

/**
 * A page opened for debugging: the chat's service is at hand there. Its application is its own, since
 * other files could not go on with one whose tokens were renewed.
 */
const test = base.extend('page', { scope: 'file' }, async ({ platform }, { onCleanup }) => {
  const app = await startApplication({ platform })
  onCleanup(async () => void (await app.end()))
  const page = await signIn(app, platform, lin)
  await page.evaluate(() => {
    location.hash = '#/channel/discover?zvdg'
    location.reload()
  })
  await vi.waitFor(async () => expect(await page.evaluate(() => __im.waitIMReady())).toBe(true))
  // As the permissions of their sub-channels tell.
  await page.evaluate(
    ([native, web]) => {
      __im.setChannelInfo({ extFirstChannelId: web, imType: 2 })
      __im.setChannelInfo({ extFirstChannelId: native, imType: 1 })
    },
    [HALL[0], READING[0]] as const,
  )
  return page
})

/** Collects what the page hears of the sub-channel. */
const listen = (page: Page, [, sid]: Place) =>
  page.evaluate((sid) => {
    const list: ImMessage[] = []
    globalThis.received = list
    __im.getObservable('rnew', sid).subscribe((messages) => list.push(...messages))
  }, sid)

/** Sends texts one after another, none of which waits for the answer to the last one. */
const sendTexts = (page: Page, texts: string[], [fId, sId]: Place) =>
  page.evaluate(
    ([texts, fId, sId]) =>
      Promise.all(
        texts.map((text) => __im.sendMsg(__im.createMsg({ type: 1, payload: { text }, fId, sId }))),
      ),
    [texts, fId, sId] as const,
  )

/** Somebody else writes them, ten at a time. */
async function hearTexts(platform: Platform, texts: string[], [, sid]: Place) {
  for (const text of chunk(texts, 10)) {
    await platform.control.postMessages(
      sid,
      text.map((text) => ({ uid: xia, text })),
    )
  }
}

test.for([HALL, READING])(
  'a new token loses no message in channel %i',
  async (place, { page, platform }) => {
    await listen(page, place)
    const before = await platform.requests(SIGNATURES)
    const texts = Array.from({ length: 200 }, (_, index) => `第${index}条`)

    const [answers] = await Promise.all([
      sendTexts(page, texts, place),
      hearTexts(platform, texts, place),
      page.evaluate(() => login.refreshToken()),
    ])
    expect(answers.map(({ code }) => code)).toEqual(texts.map(() => 0))
    const read = () => page.evaluate(() => received.map(({ payload }) => payload?.text))
    await vi.waitFor(async () => expect(await read()).toEqual(texts))
    await vi.waitFor(async () =>
      expect(await platform.requests(SIGNATURES)).toHaveLength(before.length + 1),
    )
    expect(await page.getByRole('dialog').count()).toBe(0)
    expect(await page.getByRole('alert').count()).toBe(0)
  },
)

/** A picture and a film, as a user would pick them. */
async function pickFiles(page: Page) {
  const film = await readFile('local/platform/seeds/media/sailing.mp4', 'base64')
  return page.evaluate(async (film) => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 3000, height: 2000 })
    canvas.getContext('2d')?.fillRect(0, 0, 1500, 1000)
    const picture = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve))
    const bytes = Uint8Array.from(atob(film), (letter) => letter.charCodeAt(0))
    globalThis.files = [
      new File([picture ?? ''], 'a.png'),
      new File([bytes], 'b.mp4', { type: 'video/mp4' }),
    ]
    return picture?.size ?? 0
  }, film)
}

/** Gives the code of the answer and what the page heard of the upload's progress. */
const sendFile = (page: Page, type: 3 | 5, [fId, sId]: Place) =>
  page.evaluate(
    async ([type, fId, sId]) => {
      const progress: number[] = []
      const file = files[type === 3 ? 0 : 1]
      const onProgress = (done: number) => progress.push(done)
      const message = __im.createMsg({ type, payload: { file }, fId, sId, onProgress })
      return { code: (await __im.sendMsg(message)).code, progress }
    },
    [type, fId, sId] as const,
  )

/** The newest messages, as everybody gets them. */
const readHistory = (page: Page, [fid, sid]: Place) =>
  page.evaluate(
    (cvtID) =>
      new Promise<ImMessage[]>((resolve, reject) =>
        __im.getMessageListByCIDWithLogin(
          { cvtID },
          ({ messageList }) => resolve(messageList),
          reject,
        ),
      ),
    `GROUP${topicIdOf(fid, sid)}`,
  )

test.for([HALL, READING])(
  'pictures and videos travel in channel %i',
  async (place, { page, platform }) => {
    const last = (await readHistory(page, place)).at(-1)?.sequence ?? 0
    const size = String(await pickFiles(page))

    expect(await sendFile(page, 3, place)).toEqual({ code: 0, progress: [0, 1] })
    await platform.control.failWithError(SAVING, 500, '视频服务异常')
    expect(await sendFile(page, 5, place)).toMatchObject({ code: 2350 })
    expect(await sendFile(page, 5, place)).toMatchObject({ code: 0 })

    const history = await readHistory(page, place)
    const sent = history.filter(({ sequence = 0 }) => sequence > last)
    const [picture, video, ...others] = sent.map(({ payload }) => payload)
    expect(others).toEqual([])
    expect(picture?.imageInfoArray).toMatchObject([
      { width: 3000, height: 2000, size },
      { width: 297, height: 198, size },
      { width: 1080, height: 720, size },
    ])
    expect(video).toMatchObject({
      videoId: expect.stringMatching(/./),
      snapshotUrl: expect.stringMatching(/^http/),
      snapshotWidth: 480,
      snapshotHeight: 320,
    })
    const position = await page.evaluate(async (address) => {
      const player = Object.assign(document.createElement('video'), { src: address })
      await new Promise((resolve) => player.addEventListener('canplay', resolve))
      player.currentTime = 0.5
      await new Promise((resolve) => player.addEventListener('seeked', resolve))
      return player.currentTime
    }, video?.videoUrl ?? '')
    expect(position).toBe(0.5)
  },
)

test('a room can be read before any of its channel was opened', async ({ page, platform }) => {
  const write = () => platform.control.postMessages(READING[1], [{ uid: xia, text: '读到哪了？' }])
  const countUnread = () =>
    page.evaluate(async (place) => (await __im.getTopic(...place))?.unreadCount, READING)
  await write()
  await page.reload()
  await vi.waitFor(async () => expect(await countUnread()).toBeGreaterThan(0))
  await page.evaluate((place) => __im.markRoomRead(...place), READING)
  await expect.poll(countUnread).toBe(0)
  await write()
  await expect.poll(countUnread).toBe(1)
})

test('a long cut and a sign-in elsewhere are told, and lead back', async ({
  page,
  platform,
  meet,
}) => {
  const KICKED_OUT = '你已在其他电脑上使用频道，聊天服务已断开。'
  const reconnect = page.getByRole('button', { name: '重新连接' })
  const isBack = page.getByText('连接成功')

  await platform.control.disconnect(lin, 60)
  await page.getByText('网络异常，聊天服务已断开').waitFor()
  await reconnect.click()
  expect(await isBack.count()).toBe(0)
  await platform.control.disconnect(lin, 0)
  await isBack.waitFor()

  const list = page.locator('#MessageList')
  await go(page, HALL.join('/'))
  await list.locator('[data-id]').first().waitFor()
  const elsewhere = await meet(lin)
  await page.getByText(KICKED_OUT).waitFor()
  // What is unread there tells that the later one of both sign-ins is through as well.
  await elsewhere.locator(`[data-fid="${READING[0]}"] [data-kind]`).waitFor()
  await go(elsewhere, HALL.join('/'))
  await elsewhere.getByRole('textbox', { name: '消息' }).click()
  await elsewhere.keyboard.type('在公司写的')
  await elsewhere.keyboard.press('Enter')
  await elsewhere.locator('[data-status=success]', { hasText: '在公司写的' }).waitFor()
  await reconnect.click()
  await Promise.all([isBack.waitFor(), elsewhere.getByText(KICKED_OUT).waitFor()])
  await list.getByText('在公司写的').waitFor()
  // Neither the escape key nor another room takes the way back away.
  await elsewhere.keyboard.press('Escape')
  await go(elsewhere, '6100001/7100003')
  await elsewhere.getByRole('heading', { name: '约局', includeHidden: true }).waitFor()
  expect(await page.getByRole('dialog').count()).toBe(0)
  expect(await elsewhere.getByRole('dialog').count()).toBe(1)

  const next = await platform.control.signIn(ye)
  await elsewhere.evaluate((next) => login.loginSuccess(next), next)
  await vi.waitFor(async () => expect(await platform.control.presence(ye)).toBeTruthy())
  expect(await elsewhere.getByRole('dialog').count()).toBe(0)
})
