import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect } from 'vitest'
import { EnumBizType } from '#common/biz-types'
import { ZVIMElemType } from '#common/engines/im-records'
import { CardBizType } from '#common/link-cards'
import { lin, xia, ye } from '../local/platform/seeds/people'
import { loadModule } from '../scripts/page-module.mjs'
import type * as WebClient from '../src/im/web-client'
import { go } from './harness/go'
import { test } from './harness/test'

declare const webClient: typeof WebClient

/** An identity group with a label. */
const TUTORS = 9011

test('a script that comes into the main page does not run', async ({ app, platform }) => {
  const page = await app.window('mainWindow')
  const outcome = await page.evaluate((address) => {
    const addScript = (fill: (script: HTMLScriptElement) => void) => () => {
      const script = document.createElement('script')
      fill(script)
      document.body.append(script)
    }
    const ways = {
      text: addScript((script) => script.append('ran = true')),
      address: addScript((script) => script.setAttribute('src', address)),
      markup: () => document.body.insertAdjacentHTML('beforeend', '<img src="" onerror="ran = 1">'),
      attribute: () => document.body.setAttribute('onclick', 'ran = true'),
    }
    const refused: string[] = []
    for (const [name, attempt] of Object.entries(ways)) {
      try {
        attempt()
      } catch {
        refused.push(name)
      }
    }
    return { refused, hasRun: 'ran' in globalThis }
  }, `${platform.addresses.main}/captcha/v3.js`)
  // The text was taken, but the browser runs it no more than the others.
  expect(outcome).toEqual({ refused: ['address', 'markup', 'attribute'], hasRun: false })
})

test('of what strangers draw only pictures of pixels are shown', async ({ app }) => {
  const drawing = '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1 1"/>'
  const pixel = 'R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw=='
  const server = createServer(({ url }, answer) => {
    const isDrawing = url === '/drawing'
    answer.setHeader('Content-Type', isDrawing ? 'image/svg+xml' : 'image/gif')
    answer.end(isDrawing ? drawing : Buffer.from(pixel, 'base64'))
  })
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const { port } = server.address() as AddressInfo
  const page = await app.window('mainWindow')
  const addresses = [
    `http://127.0.0.1:${port}/pixel`,
    `http://127.0.0.1:${port}/drawing`,
    `data:image/svg+xml,${drawing}`,
  ]
  const drawn = await page.evaluate(async (addresses) => {
    const pictures = addresses.map((src) => Object.assign(new Image(), { src }).decode())
    return (await Promise.allSettled(pictures)).map(({ status }) => status)
  }, addresses)
  expect(drawn).toEqual(['fulfilled', 'rejected', 'rejected'])
  server.close()
})

test('libraries start workers from blobs of their own', async ({ app }) => {
  const page = await app.window('mainWindow')
  const answer = await page.evaluate(
    () =>
      new Promise((resolve, reject) => {
        const worker = new Worker(URL.createObjectURL(new Blob(['postMessage(6 * 7)'])))
        worker.onmessage = ({ data }) => resolve(data)
        worker.onerror = reject
      }),
  )
  expect(answer).toBe(42)
})

test("the IM service's own web client can be made under the page's policy", async ({ app }) => {
  const page = await app.window('mainWindow')
  await loadModule(page, 'src/im/web-client.ts', 'webClient')
  const login = await page.evaluate(async () => {
    // The local platform has a client of its own.
    globalThis.createWebChat = undefined
    return typeof (await webClient.loadWebClient()).login
  })
  expect(login).toBe('function')
})

test('a page of others in a frame raises no notices in the name of the application, nor frames its pages', async ({
  app,
  platform,
}) => {
  const page = await app.window('mainWindow')
  expect(await page.evaluate(() => Notification.permission)).toBe('granted')
  await page.evaluate((address) => {
    const frame = document.createElement('iframe')
    frame.src = address
    document.body.append(frame)
  }, platform.addresses.passport)
  const frame = await (await page.waitForSelector('iframe')).contentFrame()
  expect(await frame?.evaluate(() => Notification.permission)).toBe('denied')

  // From there it would reach the window's own document.
  await frame?.evaluate((address) => {
    const frame = document.createElement('iframe')
    frame.src = address
    document.body.append(frame)
  }, page.url())
  const framed = async () => frame?.childFrames()[0]?.url()
  await expect.poll(framed).toBe('chrome-error://chromewebdata/')
})

test('what stands in the frame of a platform’s page can not lead the window elsewhere', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  const webUrl = `${platform.addresses.main}/topic/newcomers`
  const gameExchangeCard = { orderType: 1, openMode: 1, title: '新人必读', webUrl }
  await platform.control.postMessages(7100002, [
    { uid: xia, text: '先读这个', customData: { gameExchangeCard } },
  ])
  await go(page, '6100001/7100002')
  await page.getByRole('button', { name: '新人必读' }).click()
  const frame = await (await page.waitForSelector('iframe[title=iframe]')).contentFrame()
  await frame?.waitForURL(/newcomers/)
  await frame?.locator('body').click()
  const lead = frame?.evaluate((address) => void top?.location.replace(address), page.url())
  await expect(lead).rejects.toThrow('does not have permission')
})

test('a page of others that a message leads to has no say at the passport, nor over the window', async ({
  app,
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  const { main, passport } = platform.addresses
  const webUrl = `${main.replace('127.0.0.1', 'localhost')}/topic/newcomers`
  const call = `${main}/api/v1/timestamp`
  const cards = Object.entries({ 看看: webUrl, 试试: call }).map(([title, webUrl]) => ({
    uid: xia,
    text: '看看这个',
    customData: { gameExchangeCard: { orderType: 1, openMode: 1, title, webUrl } },
  }))
  await platform.control.postMessages(7100002, cards)
  await go(page, '6100001/7100002')
  await page.getByRole('button', { name: '试试' }).click()
  const calling = page.locator('iframe[title=iframe]')
  // Nor does the web API learn who looks at a message.
  expect(await calling.getAttribute('src')).toBe(call)
  expect(await calling.getAttribute('sandbox')).not.toContain('allow-top-navigation')
  await page.getByRole('dialog').getByRole('button', { name: '关闭' }).click()
  await page.getByRole('button', { name: '看看' }).click()
  const frame = await (await page.waitForSelector('iframe[title=iframe]')).contentFrame()
  await frame?.waitForURL(webUrl)
  await frame?.evaluate(async (address) => {
    for (let count = 0; count < 5; count++) open(`https://a.example/${count}`)
    alert('Not shown')
    const form = Object.assign(document.createElement('form'), { method: 'post', action: address })
    document.body.append(form)
    form.submit()
  }, `${passport}/app/getShortToken`)
  await page.frameLocator('iframe[title=iframe]').getByText('"error":403').waitFor()
  const opened = async (host: string) =>
    (await app.host(({ standIn }) => standIn.opened)).filter((address) => address.includes(host))
  // It was opened with one press.
  expect(await opened('a.example')).toEqual(['https://a.example/0'])
  const pressAndOpen = async () => {
    await frame?.locator('body').click()
    await frame?.evaluate(() => void open('https://b.example/'))
    return opened('b.example')
  }
  await expect.poll(pressAndOpen).toHaveLength(1)
})

test('no character before a link turns its address round', async ({ platform, signIn }) => {
  const page = await signIn(lin)
  // Read from its end it begins with another site.
  const address = 'https://a.example/moc.rehtona.www//:sptth'
  await platform.control.postMessages(7100002, [{ uid: xia, text: `\u202e${address}` }])
  await go(page, '6100001/7100002')
  const link = page.locator('#MessageList a', { hasText: address })
  const [start = 0, end = 0] = await link.evaluate(({ firstChild: text }) =>
    [0, text?.textContent?.length ?? 0].map((place) => {
      const range = document.createRange()
      if (text) range.setStart(text, place)
      return range.getBoundingClientRect().x
    }),
  )
  expect(start).toBeLessThan(end)
})

test('a picture of few bytes that takes gigabytes to draw counts as broken', async ({
  platform,
  signIn,
}) => {
  const picture = Buffer.from('R0lGODlhAQABAIAAAAAAAP///ywAAAAAAQABAAACAkQBADs=', 'base64')
  picture.writeUInt16LE(10_001, 6)
  picture.writeUInt16LE(10_000, 8)
  const server = createServer((_, answer) => answer.end(picture))
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`
  const page = await signIn(lin)
  const gameExchangeCard = {
    orderType: 3,
    title: '大图',
    goodsImgs: [{ thumbImg: address }],
    valueList: [{ avt: address }],
  }
  await platform.control.postMessages(7100002, [
    { uid: xia, text: '看看这个', customData: { gameExchangeCard } },
  ])
  await go(page, '6100001/7100002')
  const pictures = page.getByRole('button', { name: '大图' }).locator('img')
  const looks = () =>
    pictures.evaluateAll((pictures) =>
      (pictures as HTMLImageElement[]).map((picture) => ({
        width: picture.naturalWidth,
        ...(picture.checkVisibility({ visibilityProperty: true }) && { src: picture.src }),
      })),
    )
  // The other gives way to the one that stands in for missing ones.
  await expect
    .poll(looks)
    .toEqual([{ width: 10_001 }, { width: expect.any(Number), src: expect.stringMatching(/svg$/) }])
  server.close()
})

test('a letter with thousands of accents holds nobody up', async ({ platform, signIn }) => {
  const page = await signIn(lin)
  await go(page, '6100001/7100002')
  await platform.control.postMessages(7100002, [
    { uid: xia, text: `重音a${'\u0301'.repeat(5000)}` },
  ])
  const message = page.locator('#MessageList [data-text]', { hasText: '重音a' })
  expect((await message.innerText()).length).toBeLessThan(100)
})

test('a large moving picture stands still, for each step would hold everybody up', async ({
  platform,
  signIn,
}) => {
  const picture = Buffer.from('R0lGODlhAQABAIAAAAAAAP///ywAAAAAAQABAAACAkQBADs=', 'base64')
  picture.writeUInt16LE(2000, 6)
  picture.writeUInt16LE(2000, 8)
  const server = createServer((_, answer) => answer.end(picture))
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`
  const page = await signIn(lin)
  const imageList = [0, 1, 2].map((type) => ({ type, size: 1, width: 800, height: 800, url }))
  await platform.control.postMessages(7100002, [
    { uid: xia, element: { elemType: ZVIMElemType.ZVIM_ELEM_TYPE_IMAGE, path: '', imageList } },
  ])
  await go(page, '6100001/7100002')
  const shown = page.getByRole('button', { name: '查看图片' }).last().locator('img')
  const movement = () =>
    shown.evaluate((picture) => getComputedStyle(picture).getPropertyValue('image-animation'))
  await expect.poll(movement).toBe('stopped')
  expect(await shown.isVisible()).toBe(true)
  server.close()
})

test('messages beyond all measure hold up neither the next one nor another room', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  await go(page, '6100001/7100002')
  const list = page.locator('#MessageList')
  await list.locator('[data-id]').first().waitFor()
  // To seek each of them among all names takes minutes.
  const people = Array.from({ length: 500_000 }, (_, index) => `${index}`)
  const atUsers = Object.fromEntries(people.slice(0, 8000).map((name) => [name, '']))
  const endless = '长'.repeat(120_000)
  const long = '长'.repeat(5000)
  const optList = [{ identityDesc: endless, identityGroupInfo: { name: endless } }]
  const many = Array.from({ length: 60_000 }, () => ({}))
  const game = { bizType: CardBizType.gameCard, data: { tags: 'a,'.repeat(4000) } }
  await platform.control.postMessages(7100002, [
    {
      uid: xia,
      data: { bizType: EnumBizType.CollectionForm, data: {} },
      customData: { atUsers },
      atUserList: people,
    },
    { uid: xia, data: { bizType: EnumBizType.Declare, data: { optList } } },
    { uid: xia, data: { bizType: EnumBizType.LotteryStart, data: { lotteryDesc: long } } },
    { uid: xia, data: { bizType: EnumBizType.Declare, data: { optList: many } } },
    {
      uid: xia,
      data: { bizType: EnumBizType.LotteryStart, data: { detail: { prizeList: many } } },
    },
    { uid: ye, text: '很多标签', customData: { showTagList: many.map(() => TUTORS) } },
    { uid: xia, text: '很多游戏', customData: { card: { data: Array(20).fill(game) } } },
    { uid: xia, text: '说点别的', customData: { atUserOrder: many } },
  ])
  await list.getByText('说点别的').waitFor()
  const lottery = await list.locator('[data-id]', { hasText: long }).boundingBox()
  expect(lottery?.height).toBeLessThan(600)
  expect((await list.innerText()).length).toBeLessThan(endless.length)
  expect(await list.locator('*').count()).toBeLessThan(10_000)
  await go(page, '6100001/7100003')
  await page.getByRole('heading', { name: '约局' }).waitFor()
})
