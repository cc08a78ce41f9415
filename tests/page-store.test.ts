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
