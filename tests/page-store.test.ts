import { readdir, truncate } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, vi } from 'vitest'
import { pageStore } from '../scripts/page-store.mjs'
import type { Application } from './harness/application'
import { test } from './harness/test'

const openStore = async (app: Application) => pageStore(await app.window('mainWindow'))

/** What the page's database has of a slice. */
const stored = async (app: Application, slice: string) =>
  (await app.window('mainWindow')).evaluate(
    (key) =>
      new Promise<string>((resolve, reject) => {
        const opening = indexedDB.open('zv-channel-store')
        opening.onerror = () => reject(opening.error)
        opening.onsuccess = () => {
          const reading = opening.result
            .transaction('store-storage')
            .objectStore('store-storage')
            .get(key)
          reading.onsuccess = () => resolve(reading.result)
          opening.result.close()
        }
      }),
    slice,
  )

const restoredVolume = async (app: Application) =>
  vi.waitFor(async () => {
    const { _persist, volume } = await (await openStore(app)).evaluate(
      ({ getState }) => getState().common.sound,
    )
    expect(_persist.rehydrated).toBe(true)
    return volume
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
  await vi.waitFor(async () => expect(await stored(first, 'sound')).toContain('"volume":30'))
  await first.end()

  const second = await start({ dataFolder })
  expect(await restoredVolume(second)).toBe(30)
  await second.end()

  expect(await truncateDatabases(dataFolder)).toBeGreaterThan(0)
  const third = await start({ dataFolder })
  expect(await restoredVolume(third)).toBe(50)
  await vi.waitFor(async () => expect(await stored(third, 'sound')).toContain('"volume":50'))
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
  await vi.waitFor(async () => expect(await stored(first, 'channel')).toContain('成员29999'))
  await store.evaluate(({ dispatch }) => {
    dispatch({ type: 'channel/updateUserProp', payload: { hashUid: 'next', nick: '刚走的' } })
    location.reload()
  })
  await vi.waitFor(async () => expect(await restoredVolume(first)).toBe(50))
  expect((await stored(first, 'channel')).includes('刚走的')).toBe(true)

  await (await openStore(first)).evaluate(({ dispatch }) =>
    dispatch({ type: 'channel/updateUserProp', payload: { hashUid: 'last', nick: '刚来的' } }),
  )
  await first.end()

  const second = await start({ dataFolder })
  expect((await stored(second, 'channel')).includes('刚来的')).toBe(true)
})
