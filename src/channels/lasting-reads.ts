import { LatestLoad } from '../services/latest-load'
import { selectLoginUser } from '../signin/my-user-info'
import { getStore } from '../store/app-store'
import { untilAnswered } from '../timing/useRetries'
import { answerIn } from '../webapi/replies'
import { read } from './channel-api'
import { readPlace } from './entering/place'

const newest = new Map<string, LatestLoad>()

/**
 * For what the open channel shows and nobody else asks for again: goes on until there is an answer,
 * or until it is asked for anew. Gives nothing where the user or the channel is another by then.
 */
export function readLasting<Data>(path: string, params: { firstChannelId: number }) {
  const load = newest.get(path) ?? new LatestLoad()
  newest.set(path, load)
  const isNewest = load.start()
  const uid = selectUid()
  const isWanted = () =>
    isNewest() && uid === selectUid() && readPlace().firstChannelId === params.firstChannelId
  return untilAnswered(async () => answerIn(await read<Data>(path, params)), isWanted)
}

const selectUid = () => selectLoginUser(getStore().getState()).uid
