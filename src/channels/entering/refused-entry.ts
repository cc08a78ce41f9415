import type { ApiEnvelope } from '#common/webapi/types'
import { type Answer, ask } from '../../components/ConfirmDialog/modal-confirm'
import { notify } from '../../components/ToastHost/notify'
import { appNavigate } from '../../services/navigation'
import { selectLoginUserId } from '../../signin/my-user-info'
import { getStore } from '../../store/app-store'
import { jumpRoom } from '../../text/links'
import { hasSucceeded } from '../../webapi/replies'
import { recordOf } from '../channel-api'
import { channelRequests } from '../channel-requests'
import { explainFanRefusal, FAN_REFUSAL, showDiamondDialog } from '../joining/fan-refusals'
import { liveRoomOf } from '../joining/live-room'
import { multiUserSlice } from '../me/multi-user'
import { selectByIdForMyFirstChannel } from '../me/my-user-data'
import { ownerOf, selectSubChannelInfoById } from '../rooms/sub-channels'
import { placeNow, readPlace } from '../visit/place'

export interface RefusedEntry {
  firstChannelId: number
  secondChannelId: number
  error: number
  msg: string
  signal?: AbortSignal | undefined
  loadRooms: () => Promise<ApiEnvelope | undefined>
  isChannelGone: () => Promise<boolean>
  join: (firstChannelId: number) => Promise<unknown>
  enter: () => void
  leave: () => void
}

/** Refusals that are answered in their own way; any other leads away from the room. */
const ENTRY_REFUSAL = { needsSignIn: 902, staysThere: 20002, membersOnly: 10125 } as const

let latest = new AbortController()

/** The room whose user is just told that it has been deleted: there is nothing else to say of it. */
let deletedRoom: number | undefined

/** Says why the room stays shut. One refusal at a time, and no longer than its room is asked for. */
export async function explainRefusal(refused: RefusedEntry): Promise<void> {
  if (refused.secondChannelId === deletedRoom) return
  latest.abort()
  latest = new AbortController()
  const signals = [latest.signal, ...(refused.signal ? [refused.signal] : [])]
  const signal = AbortSignal.any(signals)
  const isStillThere = placeNow()
  const isOpen = readPlace().secondChannelId === refused.secondChannelId
  const leave = () => {
    if (isOpen && isStillThere()) refused.leave()
  }
  const { firstChannelId, secondChannelId, error, msg } = refused

  if (error === FAN_REFUSAL.notDiamondFan) {
    const owner = await findOwner(refused)
    if (!signal.aborted) showDiamondDialog(liveRoomOf(owner ?? firstChannelId))
    return
  }
  const goesToRoom = await explainFanRefusal(
    { error, msg },
    { fid: firstChannelId, source: '2', signal },
  )
  if (goesToRoom !== undefined) {
    if (goesToRoom) openLiveRoom(secondChannelId)
    return
  }
  if (error === ENTRY_REFUSAL.membersOnly) {
    await offerToJoin(refused, { signal, isStillThere, leave })
    return
  }
  // Its place says so.
  if (await refused.isChannelGone()) return
  const answer = await ask({ title: '提示', content: msg, noCancel: true }, signal)
  if (!isAnswered(answer) || error === ENTRY_REFUSAL.staysThere) return
  if (error !== ENTRY_REFUSAL.needsSignIn) leave()
  else if (isStillThere()) appNavigate('/channel/discover')
}

/** Says why the open room is gone, and leads its user out of it. */
export async function explainDeletion(secondChannelId: number, leave: () => void): Promise<void> {
  if (secondChannelId === deletedRoom) return
  latest.abort()
  deletedRoom = secondChannelId
  const isStillThere = placeNow()
  const answer = await ask({ title: '提示', content: '该子频道不存在', noCancel: true })
  deletedRoom = undefined
  if (isAnswered(answer) && isStillThere()) leave()
}

const isAnswered = (answer: Answer) => answer !== 'gone'

/**
 * A room may belong to another channel than the one that it was opened in, which only the list of
 * rooms tells. It may still be on its way.
 */
async function findOwner(refused: RefusedEntry): Promise<number | undefined> {
  const find = () => selectSubChannelInfoById(getStore().getState(), refused.secondChannelId)
  if (!find() && !hasSucceeded(await refused.loadRooms())) return undefined
  return ownerOf(find(), refused.firstChannelId)
}

interface Standing {
  signal: AbortSignal
  isStillThere: () => boolean
  leave: () => void
}

/** The room opens as soon as its user is a member, however he became one. */
async function offerToJoin(
  refused: RefusedEntry,
  { signal, isStillThere, leave }: Standing,
): Promise<void> {
  const { dispatch, getState, subscribe } = getStore()
  const owner = await findOwner(refused)
  if (signal.aborted || !isStillThere()) return
  const name = selectSubChannelInfoById(getState(), refused.secondChannelId)?.extFirstChannelName
  const uid = selectLoginUserId(getState())
  const isMember = () =>
    owner !== undefined && Boolean(selectByIdForMyFirstChannel(getState(), owner)?.inside)
  if (owner !== undefined) {
    const firstChannel = { firstChannelID: owner, inside: 0 }
    dispatch(multiUserSlice.actions.upsertOneForUserFirstChannel({ uid, firstChannel }))
  }
  const unsubscribe = subscribe(() => {
    if (isStillThere() && !isMember()) return
    unsubscribe()
    if (isStillThere()) queueMicrotask(refused.enter)
  })
  const answer = await ask(
    {
      title: '提示',
      content: name ? `加入频道【${name}】可参与聊天哦~` : refused.msg,
      okText: '加入',
      cancelText: '取消',
    },
    signal,
  )
  if (answer === 'ok') await refused.join(owner ?? refused.firstChannelId)
  else if (isAnswered(answer)) leave()
}

async function openLiveRoom(secondChannelId: number) {
  const reply = await channelRequests.getRoomIdBySubChannelId(secondChannelId)
  const { channelKey } = recordOf(reply?.data) ?? {}
  if (reply?.error === 0 && channelKey) jumpRoom(channelKey)
  else notify('info', reply?.msg || '网络繁忙')
}
