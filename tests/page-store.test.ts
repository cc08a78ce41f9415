import { readdir, truncate } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, vi } from 'vitest'
import { pageStore } from '../scripts/page-store.mjs'
import type { Application } from './harness/application'
import { test } from './harness/test'

const openStore = async (app: Application) => pageStore(await app.window('mainWindow'))

/** Whether the page's database has this text somewhere in a slice. */
const isStored = async (app: Application, slice: string, text: string) =>
  (await app.window('mainWindow')).evaluate(
    ({ slice, text }) =>
      new Promise<boolean>((resolve, reject) => {
        const opening = indexedDB.open('zv-channel-store')
        opening.onerror = () => reject(opening.error)
        opening.onsuccess = () => {
          const reading = opening.result
            .transaction('store-storage')
            .objectStore('store-storage')
            .getAll(IDBKeyRange.bound([slice], [slice, []]))
          reading.onsuccess = () => resolve(reading.result.join('').includes(text))
          opening.result.close()
        }
      }),
    { slice, text },
  )

const untilStored = (app: Application, slice: string, text: string) =>
  vi.waitFor(async () => expect(await isStored(app, slice, text), text).toBe(true))

const expectVolume = (app: Application, volume: number) =>
  vi.waitFor(async () => {
    const { common } = await (await openStore(app)).evaluate(({ getState }) => getState())
    expect(common.sound.volume).toBe(volume)
  })

async function truncateDatabases(dataFolder: string) {
  const entries = await readdir(dataFolder, { recursive: true, withFileTypes: true })
  const files = entries.filter(
    ({ parentPath, name }) => /IndexedDB/.test(parentPath) && /^MANIFEST|\.log$/.test(name),
  )
  await Promise.all(files.map(({ parentPath, name }) => truncate(join(parentPath, name), 20)))
  return files.length
}

test('what slices keep outlives page and application, and a damaged database costs no more than that', async ({
  app,
}) => {
  await (await openStore(app)).evaluate(({ dispatch }) => {
    const payload = Array.from({ length: 30_000 }, (_, index) => ({
      hashUid: `${index}`.padStart(32, 'f'),
      nick: `成员${index}`,
      avatar: `https://pictures.example/${index}/middle.jpg`,
      sign: 'x'.repeat(20),
    }))
    dispatch({ type: 'channel/updateUserProp', payload })
    // Five megabytes, of which nothing is in the database yet.
    location.reload()
  })
  await untilStored(app, 'channel', '成员29999')

  await (await openStore(app)).evaluate(({ dispatch }) => {
    for (const payload of [10, 20, 30]) dispatch({ type: 'sound/setVolume', payload })
    dispatch({ type: 'channel/updateUserProp', payload: { hashUid: 'last', nick: '刚来的' } })
  })
  await app.restart()
  await untilStored(app, 'channel', '刚来的')
  await expectVolume(app, 30)

  await app.end()
  expect(await truncateDatabases(app.dataFolder)).toBeGreaterThan(0)
  await app.restart()
  await untilStored(app, 'sound', '"volume":50')
  await expectVolume(app, 50)
})

test('a disk that was full for a moment costs no setting', async ({ app }) => {
  const page = await app.window('mainWindow')
  // The browser closes a database that it can't write, and opens none before there is room.
  const factory = await page.evaluateHandle(() => {
    const { open } = IDBFactory.prototype
    let refusals = 0
    IDBFactory.prototype.open = () => {
      refusals++
      throw new DOMException('The disk is full', 'QuotaExceededError')
    }
    return { makeRoom: () => (IDBFactory.prototype.open = open), refusals: () => refusals }
  })
  const browser = await page.context().newCDPSession(page)
  const { origin } = new URL(page.url())
  await browser.send('Storage.clearDataForOrigin', { origin, storageTypes: 'indexeddb' })
  await browser.detach()
  const setVolume = async (payload: number) =>
    (await openStore(app)).evaluate(
      ({ dispatch }, payload) => dispatch({ type: 'sound/setVolume', payload }),
      payload,
    )
  await setVolume(10)
  await vi.waitFor(async () =>
    expect(await factory.evaluate(({ refusals }) => refusals())).toBeGreaterThan(0),
  )
  await factory.evaluate(({ makeRoom }) => makeRoom())
  await setVolume(20)
  await app.restart()
  await expectVolume(app, 20)
})

test('the next user finds no channel that only the last one could see', async ({
  app,
  platform,
}) => {
  const page = await app.window('mainWindow')
  const signIn = async (uid: number) =>
    page.evaluate((data) => login.loginSuccess(data), await platform.control.signIn(uid))
  await signIn(30010001)
  const store = await openStore(app)
  await vi.waitFor(async () =>
    expect(await store.evaluate(({ getState }) => getState().user.myUserInfo.uid)).toBeTruthy(),
  )
  await store.evaluate(({ dispatch }) => {
    const secondChannel = { secondChannelId: 9, secondChannelName: '密室' }
    dispatch({ type: 'subChannel/upsertOneSecondChannelInfo', payload: secondChannel })
  })
  await untilStored(app, 'subChannel', '密室')
  await page.evaluate(() => login.logout())
  await signIn(30010003)
  await vi.waitFor(async () => expect(await isStored(app, 'subChannel', '密室')).toBe(false))
})
