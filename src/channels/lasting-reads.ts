import { pick } from 'es-toolkit'
import { isMatch } from 'es-toolkit/compat'
import { LatestLoad } from '../services/latest-load'
import { selectLoginUser } from '../signin/my-user-info'
import { getStore } from '../store/app-store'
import { untilAnswered } from '../timing/keep-trying'
import { answerIn } from '../webapi/replies'
import { read } from './channel-api'
import { type Place, readPlace } from './visit/place'

const newest = new Map<string, LatestLoad>()

/**
 * For what the open place shows: goes on until there is an answer. Gives nothing where the user or the
 * place is another by then, or the same has been asked for anew.
 */
export async function askLasting<Answer>(
  what: string,
  place: Partial<Place>,
  ask: () => Promise<Answer | undefined>,
): Promise<Answer | undefined> {
  const load = newest.get(what) ?? new LatestLoad()
  newest.set(what, load)
  const isNewest = load.start()
  const uid = selectUid()
  const isWanted = () => isNewest() && uid === selectUid() && isMatch(readPlace(), place)
  const answer = await untilAnswered(ask, isWanted)
  return isWanted() ? answer : undefined
}

/** The same for a record, of the open channel if `params` name it. */
export function readLasting<Data>(path: string, params: { firstChannelId?: number } = {}) {
  const place = pick(params, ['firstChannelId'])
  return askLasting(path, place, async () => answerIn(await read<Data>(path, params)))
}

const selectUid = () => selectLoginUser(getStore().getState()).uid
