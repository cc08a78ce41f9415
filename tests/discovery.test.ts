import { expect, vi } from 'vitest'
import { plantSeeds } from '../local/platform/seeds/seed'
import { type DiscoverPage, DiscoverService } from '../src/discovery/discover-service'
import { connectServices } from './harness/page-services'
import { test } from './harness/test'

const service = new DiscoverService()
const { length: channelCount } = Object.keys(plantSeeds().state.introductions)

test('channels come page by page until the last', async ({ platform }) => {
  await connectServices(platform, 30010003)
  const pages: DiscoverPage[] = []
  do pages.push(await service.loadDiscoverList(pages.length + 1))
  while (pages.at(-1)?.hasMore)

  const channels = pages.flatMap(({ records }) => records)
  expect(new Set(channels.map(({ firstChannelId }) => firstChannelId)).size).toBe(channelCount)
  expect(pages[0]?.records.length).toBeLessThan(10)
  expect(channels.filter(({ isJoin }) => isJoin)).toMatchObject([
    { firstChannelName: '周末桌游小屋', type: 2, recommendTags: ['桌游', '新手友好'] },
  ])
})

test('a search finds names and tags; a failure is told from the end of the list', async ({
  platform,
}) => {
  await connectServices(platform)
  const found = await service.searchDiscoverList(1, '摄影')
  expect(found.records.map(({ firstChannelName }) => firstChannelName)).toEqual([
    '胶片冲洗间',
    '城市散步与摄影',
  ])
  expect(found.hasMore).toBe(false)

  // The page asks for the list as well, and would be the one to fail.
  const search = '/japi/channel/pc/discussion/discover/search'
  const nothing = { hasMore: false, records: [] }
  await platform.control.failWithError(search, 10002, '请换个词试试')
  const refusal = { reason: 'refusal', text: '请换个词试试' }
  expect(await service.searchDiscoverList(1, '摄影')).toEqual({ ...nothing, failure: refusal })
  await platform.control.cutAnswer(search)
  const failure = { reason: 'network', text: '网络异常，请稍后再试' }
  expect(await service.searchDiscoverList(1, '摄影')).toEqual({ ...nothing, failure })
})

test('the page grows while it is scrolled and shows only the newest search', async ({
  app,
  platform,
}) => {
  const page = await app.window('mainWindow')
  const cards = page.getByRole('listitem')
  await cards.first().hover()
  await vi.waitFor(async () => {
    await page.mouse.wheel(0, 1000)
    expect(await cards.count()).toBe(channelCount)
  })

  await cards.filter({ hasText: '编程互助' }).getByText('6.7万成员').waitFor()

  const searchPath = '/japi/channel/pc/discussion/discover/search'
  const searchFor = async (word: string) => {
    const asked = page.waitForRequest(`**${searchPath}`)
    await page.getByRole('textbox', { name: '搜索频道名' }).fill(word)
    await page.keyboard.press('Enter')
    return asked
  }
  const answerLate = await platform.control.hold(searchPath)
  const late = await searchFor('桌游')
  await searchFor('摄影')
  await vi.waitFor(async () => expect(await cards.count()).toBe(2))
  await answerLate()
  await (await late.response())?.finished()
  expect(await cards.allInnerTexts()).toEqual([
    expect.stringContaining('胶片冲洗间'),
    expect.stringContaining('城市散步与摄影'),
  ])
})

test('without a network the list stays, says what is wrong, and goes on by itself afterwards', async ({
  signOut,
}) => {
  const page = await signOut()
  const cards = page.getByRole('listitem')
  const failure = page.getByText('网络异常，请稍后再试')
  await vi.waitFor(async () => expect(await cards.count()).toBeGreaterThan(5))
  await page.context().setOffline(true)
  const shown = await cards.count()
  await cards.first().hover()
  await page.mouse.wheel(0, 2000)
  await failure.waitFor()
  await page.context().setOffline(false)
  await vi.waitFor(async () => expect(await cards.count()).toBeGreaterThan(shown))

  await page.context().setOffline(true)
  await page.getByRole('textbox', { name: '搜索频道名' }).fill('摄影')
  await page.keyboard.press('Enter')
  await failure.waitFor()
  await page.context().setOffline(false)
  await vi.waitFor(async () => expect(await cards.count()).toBe(2))
  await failure.waitFor({ state: 'detached' })
})

test('a search outlives the renewal of the user’s token, but not another user', async ({
  app,
  platform,
}) => {
  const page = await app.window('mainWindow')
  const signIn = async (uid: number) => {
    const profile = page.waitForRequest('**/Virovo/member/myinfo*')
    await page.evaluate((data) => login.loginSuccess(data), await platform.control.signIn(uid))
    await profile
  }
  await signIn(30010003)
  const words = page.getByRole('textbox', { name: '搜索频道名' })
  await words.fill('摄影')
  await signIn(30010003)
  expect(await words.inputValue()).toBe('摄影')
  expect(await words.evaluate((input) => input === document.activeElement)).toBe(true)
  await signIn(30010001)
  expect(await words.inputValue()).toBe('')
})

test('a user finds everything in its place once the servers answer again', async ({
  app,
  platform,
  signIn,
}) => {
  await signIn(30010001)
  const profile = '/Virovo/member/myinfo'
  for (const path of [profile, '/japi/channel/pc/discussion/discover', '/H5/chat/index']) {
    await platform.control.failWithStatus(path, 503)
  }
  await app.restart()
  const page = await app.window('mainWindow')
  await page.getByRole('listitem').first().waitFor()
  await vi.waitFor(async () => {
    const answers = (await platform.requests(profile)).filter(({ method }) => method === 'GET')
    expect(answers.slice(-2).map(({ status }) => status)).toEqual([503, 200])
  })
  const letters = page.frameLocator('#private-letter')
  await letters.getByText('还没有私信').waitFor({ state: 'attached' })
})
