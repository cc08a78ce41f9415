/*
 * Tells clients which activities there are and which of them the caller may open in a room.
 * `pipStatic` answers from the table alone, while `pipRightCheck` needs a signed-in caller who may
 * view the room and then judges each key that was asked for. Both read ACTIVITIES, so its keys are
 * also the names that clients send and receive.
 */
import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { findSubChannel, mustView } from '../rights'
import { EXCHANGE_PAGE } from './framed-pages'

const PATH = '/japi/channel/pc/chat'

interface Activity {
  label: string
  /** Goes by the room's managers; the others by the room's list and its members. */
  isForManagers?: boolean
}

/** In the order in which clients show them. */
const ACTIVITIES: Record<string, Activity> = {
  lottery: { label: '抽奖', isForManagers: true },
  survey: { label: '信息收集', isForManagers: true },
  instant_play: { label: '组队' },
  auction: { label: '公会拍卖' },
  gameExchange: { label: '换号' },
}

/** What their pages know the channel's guild and game by. */
const gangOf = (firstChannelId: number) => firstChannelId % 1000
const GAME = 7

const Check = v.object({
  firstChannelId: Id,
  secondChannelId: Id,
  bizKeys: v.pipe(
    v.string(),
    v.transform((keys) => keys.split(',')),
  ),
})

/** What a room offers beside writing. */
export const roomActivities: Feature = {
  pc(host, { addresses, state }) {
    host.get(`${PATH}/pipStatic`, () =>
      success(
        Object.entries(ACTIVITIES).map(([bizKey, { label }]) => ({
          bizKey,
          label,
          extraData: bizKey === 'gameExchange' ? { url: addresses.main + EXCHANGE_PAGE } : {},
        })),
      ),
    )

    host.get(`${PATH}/pipRightCheck`, (request) => {
      const { secondChannelId, bizKeys } = checkFields(Check, request.query)
      const room = findSubChannel(state, secondChannelId)
      const { manages, isMember } = mustView(state, signedInCaller(state, request), room)
      const check = bizKeys.map((key) => {
        const isOffered = room.activities?.includes(key) ?? false
        // A manager gets lottery and survey even where the room does not list them; the others
        // need both membership and the room's list. A key that the table lacks is judged like the
        // latter. Number turns true into 1 and false into 0.
        const open = Number(ACTIVITIES[key]?.isForManagers ? manages : isMember && isOffered)
        // The gang follows from the room's own channel, not from the one in the query: 6100001 %
        // 1000 gives 1.
        if (key === 'auction') return [key, { open, gangId: gangOf(room.firstChannelId) }]
        return [key, key === 'gameExchange' ? { open, cid2: GAME } : { open }]
      })
      return success(Object.fromEntries(check))
    })
  },
}
