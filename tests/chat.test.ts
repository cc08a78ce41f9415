import { readFile } from 'node:fs/promises'
import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { lin, xia } from '../local/platform/seeds/people'
import type { ImMessage } from '../src/im/im-records'
import type { TimServices } from '../src/im/tim-services'
import { type Application, startApplication } from './harness/application'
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

/** Two people, each with an application of their own. */
const test = base.extend('people', { scope: 'file' }, async ({ app, platform }, { onCleanup }) => {
  const other = await startApplication({ platform })
  onCleanup(async () => void (await other.end()))
  const [writer, reader] = await Promise.all([
    enter(app, platform, lin),
    enter(other, platform, xia),
  ])
  return { writer, reader, other }
})

/** The page of a signed-in user, opened for debugging: the chat's service is at hand there. */
async function enter(app: Application, platform: Platform, uid: number): Promise<Page> {
  const page = await signIn(app, platform, uid)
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
}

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

test.for([HALL, READING])(
  'a new token loses no message in channel %i',
  async (place, { people: { writer, reader }, platform }) => {
    await listen(reader, place)
    const before = await platform.requests(SIGNATURES)
    const texts = Array.from({ length: 200 }, (_, index) => `第${index}条`)

    const renewal = reader.evaluate(() => login.refreshToken())
    const answers = await sendTexts(writer, texts, place)
    await renewal
    expect(answers.map(({ code }) => code)).toEqual(texts.map(() => 0))
    const read = () => reader.evaluate(() => received.map(({ payload }) => payload?.text))
    await vi.waitFor(async () => expect(await read()).toEqual(texts))
    await vi.waitFor(async () =>
      expect(await platform.requests(SIGNATURES)).toHaveLength(before.length + 1),
    )
    expect(await reader.getByRole('dialog').count()).toBe(0)
    expect(await reader.getByRole('alert').count()).toBe(0)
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

test.for([HALL, READING])(
  'pictures and videos travel in channel %i',
  async (place, { people: { writer, reader }, platform }) => {
    await listen(reader, place)
    const size = String(await pickFiles(writer))

    expect(await sendFile(writer, 3, place)).toEqual({ code: 0, progress: [0, 1] })
    await platform.control.failWithError(SAVING, 500, '视频服务异常')
    expect(await sendFile(writer, 5, place)).toMatchObject({ code: 2350 })
    expect(await sendFile(writer, 5, place)).toMatchObject({ code: 0 })

    const [picture, video, ...others] = await vi.waitFor(async () => {
      const payloads = await reader.evaluate(() => received.map(({ payload }) => payload))
      expect(payloads.length).toBeGreaterThan(1)
      return payloads
    })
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
    const position = await reader.evaluate(async (address) => {
      const player = Object.assign(document.createElement('video'), { src: address })
      await new Promise((resolve) => player.addEventListener('canplay', resolve))
      player.currentTime = 0.5
      await new Promise((resolve) => player.addEventListener('seeked', resolve))
      return player.currentTime
    }, video?.videoUrl ?? '')
    expect(position).toBe(0.5)
  },
)

test('a long cut and a sign-in elsewhere are told, and lead back', async ({ people, platform }) => {
  const { writer: page, reader: elsewhere, other } = people
  const KICKED_OUT = '你已在其他电脑上使用频道，聊天服务已断开。'
  const reconnect = page.getByRole('button', { name: '重新连接' })
  const isBack = page.getByText('连接成功')

  await platform.control.disconnect(lin, 8)
  await page.getByText('网络异常，聊天服务已断开').waitFor()
  await reconnect.click()
  expect(await isBack.count()).toBe(0)
  await isBack.waitFor()

  await signIn(other, platform, lin)
  await page.getByText(KICKED_OUT).waitFor()
  await page.keyboard.press('Escape')
  await reconnect.click()
  await Promise.all([isBack.waitFor(), elsewhere.getByText(KICKED_OUT).waitFor()])
  expect(await page.getByRole('dialog').count()).toBe(0)
  expect(await elsewhere.getByRole('dialog').count()).toBe(1)
})
