import { expect, vi } from 'vitest'
import { messageIdOf } from '../local/platform/im/ids'
import { lin, xia } from '../local/platform/seeds/people'
import { pageStore } from '../scripts/page-store.mjs'
import { type Application, startApplication } from './harness/application'
import { closing } from './harness/closing'
import { go } from './harness/go'
import { test as base } from './harness/test'
import { look, whenVisible } from './harness/window-state'

const HALL = 7100002
const MEETINGS = 7100003
const PHOTOS = 7200001
const UNHEARD_OF = 7200002
/** Here the user wants to hear of mentions alone. */
const QUIET = 7100001
const NAMES = '/japi/channel/pc/v3/second/secondChannelComplexBaseInfo'

/** As on Windows, where the pointer on the icon opens the list. */
const test = base
  .extend('app', { scope: 'file' }, async ({ platform }, { onCleanup }) => {
    const app = await startApplication({ platform, args: ['--os=windows'] })
    onCleanup(async () => void (await app.end()))
    return app
  })
  .extend('away', async ({ app, platform, signIn }) => {
    // Somebody who has closed his window on discovery.
    const main = await signIn(lin)
    const store = await pageStore(main)
    await vi.waitFor(async () => {
      const { common } = await store.evaluate(({ getState }) => getState())
      expect(common.config.secondChannelConfig[HALL]).toMatchObject({ notifyStatus: 1 })
    })
    await vi.waitFor(async () => expect(await platform.control.presence(lin)).toBeTruthy())
    await main.evaluate(() => api.closeWindow())
    await whenVisible(app, 'mainWindow', false)
    const list = () => main.evaluate(() => api.tray.getMessageList())
    const hears = (text: string) =>
      vi.waitFor(async () =>
        expect((await list()).map(({ text }) => text)).toContain(`夏天的汽水: ${text}`),
      )
    const write = async (room: number, text: string) => {
      await platform.control.postMessages(room, [{ uid: xia, text }])
      await hears(text)
    }
    /** They arrive together, when the connection is back. */
    const writeAtOnce = async (room: number, texts: string[], atUserList?: string[]) => {
      const [first = '', ...others] = texts
      await platform.control.disconnect(lin, 60)
      await platform.control.postMessages(room, [
        { uid: xia, text: first, atUserList },
        ...others.map((text) => ({ uid: xia, text })),
      ])
      await platform.control.disconnect(lin, 0)
    }
    return { main, store, list, hears, write, writeAtOnce }
  })

const moveToIcon = (app: Application) =>
  app.host(({ standIn }) => {
    const [tray] = standIn.trays
    // biome-ignore lint/correctness/useHookAtTopLevel: a hand on the tray, no hook of React's
    if (tray) standIn.useTray(tray, 'mouse-move')
  })

test('the dock of macOS counts the mentions of a first start', async ({ start }) => {
  const app = await start({ args: ['--os=mac'], uid: lin })
  const badge = () => app.host(({ electron }) => electron.app.dock?.getBadge())
  await vi.waitFor(async () => expect(await badge()).toBe('@2'))
  const main = await app.window('mainWindow')
  await main.evaluate(() => api.setNotifyDot({ type: 3, count: 120 }))
  expect(await badge()).toBe('@99+')
})

test('who has closed his window hears a new message, finds it beside the icon, and gets there', async ({
  app,
  away,
  platform,
}) => {
  const { main, store, list, hears, write, writeAtOnce } = away
  // Nothing has sounded yet in this page.
  const sounds = await store.evaluateHandle(({ getState, subscribe }) => {
    const heard: string[] = []
    subscribe(() => {
      const { currentHitKey } = getState().common.sound
      if (currentHitKey !== heard.at(-1)) heard.push(currentHitKey)
    })
    return heard
  })
  await writeAtOnce(HALL, ['今晚有人来吗？', '八点开局', '还差一位'])
  await hears('还差一位')
  await write(MEETINGS, '算我一个')
  await vi.waitFor(async () => expect((await sounds.jsonValue()).slice(-2)).toEqual(['hint', '']))

  // It opens in the height of its list.
  await expect.poll(async () => (await look(app, 'messageBox'))?.height).toBe(120)
  await moveToIcon(app)
  await whenVisible(app, 'messageBox', true)
  const box = await app.window('messageBox')
  await box.getByRole('heading', { name: '新消息(4)' }).waitFor()
  await vi.waitFor(async () => {
    const dots = (await platform.control.beacons()).flatMap(({ m }) => m)
    expect(dots).toContainEqual(expect.objectContaining({ ac: '200500K01001', e: 3 }))
  })
  const rows = box.getByRole('listitem')
  expect(await rows.allInnerTexts()).toEqual([
    expect.stringMatching(/^周末桌游小屋\n\[约局\]夏天的汽水: 算我一个\n4$/),
  ])
  await write(PHOTOS, '昨天的云')
  await vi.waitFor(async () => expect(await rows.count()).toBe(2))
  expect(await rows.first().innerText()).toContain('[随手拍]')
  const { width, height, x = 0 } = (await look(app, 'messageBox')) ?? {}
  expect([width, height]).toEqual([280, 172])
  expect(x + 280).toBeLessThanOrEqual(1920)

  await rows.last().click()
  await vi.waitFor(() => expect(main.url()).toMatch(/#\/channel\/6100001\/7100003\?source=2$/))
  expect(await list()).toEqual([])
  expect(await look(app, 'messageBox')).toMatchObject({ isVisible: false })
  expect(await look(app, 'mainWindow')).toMatchObject({ isVisible: true })
})

test('only newer texts of others are told, and a mention as one', async ({ away, platform }) => {
  const { list, write, writeAtOnce } = away
  await platform.control.postMessages(HALL, [{ uid: lin, text: '我从手机上写的' }])
  await write(PHOTOS, '昨天的云')
  const [entry] = await list()
  await platform.control.revokeMessage(messageIdOf(PHOTOS, Number(entry?.seqId)), xia)
  await write(PHOTOS, '说错了')
  expect(await list()).toMatchObject([{ unreadTotal: 2 }])
  const { hashUid } = await platform.control.account(lin)
  await writeAtOnce(QUIET, ['@林间小鹿 看到了吗', '大家早'], [hashUid])
  await vi.waitFor(async () =>
    expect(await list()).toMatchObject([
      { typeDesc: '[有人@我]', unreadTotal: 1 },
      { sid: `${PHOTOS}` },
    ]),
  )
})

test('a notice says what came last, is not pressing, and leads to the room', async ({
  app,
  away,
}) => {
  const { main, store, write } = away
  await store.evaluate(({ dispatch }) =>
    dispatch({ type: 'pcSetting/updatePcSettings', payload: { system_notify: true } }),
  )
  const shown = () =>
    app.host(({ standIn }) =>
      standIn.shownNotifications.map(({ notification: { title, body } }) => ({ title, body })),
    )
  const notice = (text: string) => ({
    title: '周末桌游小屋',
    body: `[闲聊大厅] 夏天的汽水: ${text}`,
  })
  await write(HALL, '一')
  await vi.waitFor(async () => expect(await shown()).toEqual([notice('一')]))
  for (const text of ['二', '三']) await write(HALL, text)
  await vi.waitFor(async () => expect(await shown()).toEqual([notice('三')]))
  await app.host(({ standIn }) => standIn.shownNotifications[0]?.click())
  await whenVisible(app, 'mainWindow', true)
  await vi.waitFor(() => expect(main.url()).toMatch(/#\/channel\/6100001\/7100002\?source=6$/))
})

test('a link brings the window back with its room, and the menu leads to the settings', async ({
  app,
  away,
}) => {
  const link = `zvchannel://main?fid=6100001&sid=${HALL}&url_source=7`
  expect(await app.startAgain('--os=windows', link)).toBe(0)
  await whenVisible(app, 'mainWindow', true)
  await vi.waitFor(() => expect(away.main.url()).toMatch(/#\/channel\/6100001\/7100002\?source=7$/))
  await app.host(({ standIn }) => {
    const [tray] = standIn.trays
    if (tray?.contextMenu) standIn.clickItem(tray.contextMenu, '设置')
  })
  const dialog = away.main.getByRole('dialog')
  await dialog.getByRole('heading', { name: '通知状态：' }).waitFor()
  expect((await dialog.boundingBox())?.width).toBe(668)
})

test('whoever is led to another room has not read what came in the one he had left open', async ({
  app,
  away,
}) => {
  const { main, write } = away
  await main.evaluate(() => api.showMainWindow())
  await go(main, `6100001/${HALL}`)
  await main.locator('#MessageList [data-id]').first().waitFor()
  await main.evaluate(() => api.closeWindow())
  await whenVisible(app, 'mainWindow', false)
  // What comes at the same moment may still count as read.
  await main.waitForTimeout(1000)
  await write(HALL, '还差一位，来吗？')
  // A glance is too short for it.
  await main.evaluate(() => api.showMainWindow())
  await whenVisible(app, 'mainWindow', true)
  await main.evaluate(() => api.closeWindow())
  await whenVisible(app, 'mainWindow', false)
  await write(MEETINGS, '算我一个')
  await main.evaluate((sid) => api.tray.openChannel({ fid: 6100001, sid }), MEETINGS)
  const room = main.locator(`[data-subchannelid="${HALL}"]`)
  await room.getByText('1', { exact: true }).waitFor()
})

test('names that come late bring nothing back that was seen meanwhile', async ({
  away,
  platform,
}) => {
  const { main, list } = away
  const release = await platform.control.hold(NAMES)
  const pushed = main.evaluate(
    (sid) =>
      api.tray.pushTrayNotify({
        ...{ fid: '6100002', sid, text: '今晚有人来吗？', seqId: '1', type: 0, atSubjectName: '' },
      }),
    `${UNHEARD_OF}`,
  )
  expect(await list()).toEqual([])
  await main.evaluate(() => api.showMainWindow())
  await release()
  await pushed
  expect(await list()).toEqual([])
})

// The last one, as it ends the application that they share.
test('closing the window ends the application where the user wants that', async ({
  app,
  signIn,
}) => {
  const main = await signIn(lin)
  await main.getByRole('button', { name: '设置', exact: true }).click()
  await main.getByRole('button', { name: '通用设置' }).click()
  await main.getByRole('switch', { name: '关闭时最小化到托盘' }).click()
  await main.keyboard.press('Escape')
  await main.getByRole('dialog').waitFor({ state: 'detached' })
  await closing(main, (page) => page.getByRole('button', { name: '关闭', exact: true }).click())
  expect(await app.ended()).toBe(0)
})
