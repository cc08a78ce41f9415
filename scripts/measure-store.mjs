import { pageStore } from './page-store.mjs'

/** @typedef {import('playwright-core').Page} Page */

const SUB_CHANNELS = 1000
const USERS = 2000
const DISPATCHES = 10_000

/**
 * How many ms the store of the running page takes, with everything that listens to it: to load the
 * sub-channels of a large community, and for each of many small changes to slices that have grown as
 * large as a day with such communities makes them.
 */
export async function measureStore(/** @type {Page} */ page) {
  const store = await pageStore(page)
  return store.evaluate(
    ({ dispatch }, { subChannels, users, dispatches }) => {
      const time = (/** @type {string} */ type, /** @type {unknown} */ payload) => {
        const before = performance.now()
        dispatch({ type, payload })
        return performance.now() - before
      }
      const list = (/** @type {number} */ length) => Array.from({ length }, (_, index) => index)
      const subChannel = (/** @type {number} */ index) => ({
        secondChannelId: 7_200_000 + index,
        secondChannelName: `子频道${index}`,
        secondChannelType: 1,
        extFirstChannelId: 6_200_000,
        inside: 1,
      })
      const user = (/** @type {number} */ index) => ({
        hashUid: `${index}`.padStart(32, 'f'),
        uid: 30_020_000 + index,
        nick: `成员${index}`,
        avatar: `https://pictures.example/${index}/middle.jpg`,
      })
      const unread = (/** @type {number} */ index) => ({ id: 7_200_000 + index, unreadCount: 1 })

      const loading = time('subChannel/lv2channelReceived', list(subChannels).map(subChannel))
      time('mySubChannelMsgs/upsertManySubChannelMsgs', list(subChannels).map(unread))
      time('channel/updateUserProp', list(users).map(user))
      /** @type {((index: number) => number)[]} */
      const changes = [
        (index) =>
          time('channel/updateUserProp', { ...user(index % users), nick: `第${index}次改名` }),
        (index) =>
          time('subChannel/upsertOneSecondChannelInfo', {
            ...subChannel(index % subChannels),
            secondChannelName: `第${index}次改名`,
          }),
        (index) =>
          time('mySubChannelMsgs/upsertManySubChannelMsgs', [
            { ...unread(index % subChannels), unreadCount: index },
          ]),
      ]
      const times = list(dispatches).map((index) => changes[index % changes.length]?.(index) ?? 0)
      return { loading, times }
    },
    { subChannels: SUB_CHANNELS, users: USERS, dispatches: DISPATCHES },
  )
}
