import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { lin, ye } from '../local/platform/seeds/people'
import { pageStore } from '../scripts/page-store.mjs'
import type { ChildChannelServices } from '../src/channels/child-channel-services'
import type { NotifyConfigService } from '../src/channels/notify-config-service'
import type { PermissionServices } from '../src/channels/permission-services'
import type { SubChannelListServices } from '../src/channels/sub-channel-list-services'
import type { Platform } from './harness/platform'
import { test } from './harness/test'

declare const __services: {
  ChildChannelServices: ChildChannelServices
  NotifyConfigService: NotifyConfigService
  PermissionServices: PermissionServices
  SubChannelListServices: SubChannelListServices
}

const firstChannelId = 6100001
const HALL = 7100002
const MEETING = 7100003
const BOARD = 7100001
const MANAGERS_ROOM = 7100006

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

test('the page learns what its user may do in a channel', async ({ signIn }) => {
  const page = await openForDebugging(await signIn(ye))
  const ask = (sid: number) =>
    page.evaluate(async (sid) => {
      const reply = await __services.PermissionServices.setLv2PermissionData(sid)
      const maySpeak = __services.PermissionServices.check('permission.chat.speak')
      return { error: reply?.error, maySpeak }
    }, sid)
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

test('a manager edits a room and deletes it', async ({ signIn }) => {
  const page = await openForDebugging(await signIn(lin))
  const left = await page.evaluate(
    async ([fid, sid]) => {
      const { ChildChannelServices: service } = __services
      const settings = await service.getSubChannelInfo(fid, sid)
      const edited = await service.updateSecondChannelInfo({ ...settings, name: '约一局' })
      const { name } = await service.getSubChannelInfo(fid, sid)
      const deleted = await service.deleteSecondChannel(fid, sid)
      const after = await service.getSubChannelInfo(fid, sid)
      return [edited.error, name, deleted.error, after]
    },
    [firstChannelId, MEETING] as const,
  )
  expect(left).toEqual([0, '约一局', 0, {}])
})
