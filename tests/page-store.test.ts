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
  vi.waitFor(async () => expect(await isStored(app, slice, text)).toBe(true))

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

test('what slices keep survives a restart, and a damaged database costs no more than that', async ({
  start,
}) => {
  const first = await start()
  const { dataFolder } = first
  await (await openStore(first)).evaluate(({ dispatch }) => {
    for (const payload of [10, 20, 30]) dispatch({ type: 'sound/setVolume', payload })
  })
  await untilStored(first, 'sound', '"volume":30')
  await first.end()

  const second = await start({ dataFolder })
  await expectVolume(second, 30)
  await second.end()

  expect(await truncateDatabases(dataFolder)).toBeGreaterThan(0)
  const third = await start({ dataFolder })
  await untilStored(third, 'sound', '"volume":50')
  await expectVolume(third, 50)
})

test('what the user did last survives a quit at once, however large the store has grown', async ({
  start,
}) => {
  const first = await start()
  const { dataFolder } = first
  const store = await openStore(first)
  await store.evaluate(({ dispatch }) => {
    const payload = Array.from({ length: 30_000 }, (_, index) => ({
      hashUid: `${index}`.padStart(32, 'f'),
      nick: `成员${index}`,
      avatar: `https://pictures.example/${index}/middle.jpg`,
    }))
    dispatch({ type: 'channel/updateUserProp', payload })
  })
  await untilStored(first, 'channel', '成员29999')
  await store.evaluate(({ dispatch }) => {
    dispatch({ type: 'channel/updateUserProp', payload: { hashUid: 'next', nick: '刚走的' } })
    location.reload()
  })
  await untilStored(first, 'channel', '刚走的')

  await (await openStore(first)).evaluate(({ dispatch }) =>
    dispatch({ type: 'channel/updateUserProp', payload: { hashUid: 'last', nick: '刚来的' } }),
  )
  await first.end()

  const second = await start({ dataFolder })
  await untilStored(second, 'channel', '刚来的')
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
