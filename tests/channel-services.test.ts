import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { lin, ye } from '../local/platform/seeds/people'
import { pageStore } from '../scripts/page-store.mjs'
import { PermissionServices } from '../src/channels/me/permission-services'
import type { NotifyConfigService } from '../src/channels/notify/notify-config-service'
import { ChildChannelServices } from '../src/channels/rooms/child-channel-services'
import type { SubChannelListServices } from '../src/channels/rooms/sub-channel-list-services'
import { getSingleInstance } from '../src/services/service-look-up'
import { createStore } from '../src/start/create-store'
import { connectServices } from './harness/page-services'
import type { Platform } from './harness/platform'
import { test } from './harness/test'

declare const __services: {
  NotifyConfigService: NotifyConfigService
  SubChannelListServices: SubChannelListServices
}

const firstChannelId = 6100001
const HALL = 7100002
const MEETING = 7100003
const BOARD = 7100001
const MANAGERS_ROOM = 7100006

createStore()

async function openForDebugging(page: Page): Promise<Page> {
  await page.evaluate(() => {
    location.hash = '#/channel/discover?zvdg'
  })
  await page.reload()
  await page.waitForFunction(() => '__services' in globalThis)
  return page
}

const countPosts = async (platform: Platform, path: string) =>
  (await platform.requests(path)).filter(({ method }) => method === 'POST').length

test('a member learns what he may do in a channel', async ({ platform }) => {
  await connectServices(platform, ye)
  const service = getSingleInstance(PermissionServices)
  const ask = async (sid: number) => {
    const reply = await service.setLv2PermissionData(sid)
    return { error: reply?.error, maySpeak: service.check('permission.chat.speak') }
  }
  expect(await ask(HALL)).toEqual({ error: 0, maySpeak: true })
  expect(await ask(BOARD)).toEqual({ error: 0, maySpeak: false })
  expect(await ask(MANAGERS_ROOM)).toEqual({ error: 403, maySpeak: false })
})

test('notice switches go out together and outlive the page', async ({ platform, signIn }) => {
  const page = await openForDebugging(await signIn(lin))
  const load = () =>
    page.evaluate(async (firstChannelId) => {
      const applied = await __services.NotifyConfigService.loadAllNotifyStateConfig()
      return applied?.channelInfos[firstChannelId]?.secondChannelStatusMap
    }, firstChannelId)
  const change = (notifyStatus: number) =>
    page.evaluate(
      ([firstChannelId, notifyStatus, ...secondChannelIds]) =>
        __services.SubChannelListServices.updateSubChannelMessageNotifyState({
          firstChannelId,
          secondChannelIds,
          notifyStatus,
          source: 2,
        }),
      [firstChannelId, notifyStatus, HALL, MEETING] as const,
    )
  await load()
  await change(1)
  expect(await page.getByText('消息通知已打开').count()).toBe(1)
  expect(await countPosts(platform, '/japi/channel/pc/second/notify/set')).toBe(1)
  expect(await load()).toMatchObject({ [HALL]: 1, [MEETING]: 1 })

  await openForDebugging(page)
  // Nothing has changed since, so the answer brings no channel.
  expect(await load()).toMatchObject({ [HALL]: 1, [MEETING]: 1 })
  await change(0)
  expect(await page.getByText('消息通知已关闭').count()).toBe(1)
  const store = await pageStore(page)
  const configs = await store.evaluate(({ getState }) => getState().common.config)
  expect(configs.secondChannelConfig[HALL]).toMatchObject({ notifyStatus: 0 })
})

test('a manager edits a room and deletes it', async ({ platform }) => {
  await connectServices(platform, lin)
  vi.stubGlobal('api', { ...api, logToFile: async () => {} })
  const service = getSingleInstance(ChildChannelServices)
  const settings = () => service.getSubChannelInfo(firstChannelId, MEETING)
  const edited = await service.updateSecondChannelInfo({ ...(await settings()), name: '约一局' })
  expect(edited?.error).toBe(0)
  expect((await settings()).name).toBe('约一局')
  expect((await service.deleteSecondChannel(firstChannelId, MEETING))?.error).toBe(0)
  expect(await settings()).toEqual({})
})
