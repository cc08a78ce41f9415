import { ChannelType } from '#common/channel-kinds'
import type { ApiEnvelope } from '#common/webapi/types'
import { notify } from '../../components/ToastHost/notify'
import { TimServices } from '../../im/tim-services'
import { getSingleInstance } from '../../services/service-look-up'
import { StreamServices } from '../../services/streams'
import { selectLoginUserId } from '../../signin/my-user-info'
import { getStore } from '../../store/app-store'
import { jumpRoom } from '../../text/links'
import { read } from '../channel-api'
import { selectFirstChannelById } from '../first-channels'
import { multiUserSlice } from '../me/multi-user'
import { NotifyConfigService } from '../notify/notify-config-service'
import { explainFanRefusal, FAN_REFUSAL, showDiamondDialog } from './fan-refusals'
import { ACCESS, type JoinMethod, joinConfirm } from './join-confirm'
import { liveRoomOf } from './live-room'

export interface JoinResult {
  error: number
  msg?: string
  accessTypeId?: number
}

export interface JoinOptions {
  onJoinMethodFulfilled?: (method: JoinMethod) => void
  /** Hears of every refusal and of the success. Refusals tell the access type. */
  onJoinResultFulfilled?: (result: JoinResult) => void
}

const running = new Map<number, Promise<JoinResult>>()

/** Makes the user a member, or an applicant. A second call for a channel joins the running one. */
export function joinChannel(fid: number, options: JoinOptions = {}): Promise<JoinResult> {
  const join = running.get(fid) ?? run(fid, options).finally(() => running.delete(fid))
  running.set(fid, join)
  return join
}

const networkFailure = { error: -1, msg: '网络异常，请稍后再试' } as ApiEnvelope<never>

const ask = async <Data>(path: string, params: object): Promise<ApiEnvelope<Data>> =>
  (await read<Data>(path, params)) ?? networkFailure

async function run(fid: number, options: JoinOptions): Promise<JoinResult> {
  const channel = selectFirstChannelById(getStore().getState(), fid)
  if (channel?.type === ChannelType.diamond) {
    const role = await ask<{ isDfans?: boolean; isSuperAdmin?: boolean }>(
      'v3/first/user/role/query',
      { rid: channel.channelKey ?? '', firstChannelId: String(fid) },
    )
    if (role.error === 0 && role.data && !role.data.isDfans && !role.data.isSuperAdmin) {
      showDiamondDialog(liveRoomOf(fid))
      return { error: -1, msg: '用户身份非法' }
    }
  }

  const { data: method, ...reply } = await ask<JoinMethod>('accessApply/type/query', {
    firstChannelId: fid,
  })
  const accessTypeId = method?.userSide?.accessTypeId
  const onRefused = (refusal: ApiEnvelope) => explainRefusal(fid, refusal, options, accessTypeId)
  if (reply.error !== 0 || !method || accessTypeId === undefined) {
    await onRefused({ ...reply, data: null })
    return reply
  }
  options.onJoinMethodFulfilled?.(method)
  if (accessTypeId === ACCESS.review && method.existValidApply) {
    notify('info', '已提交加入申请')
    return { error: -1, msg: '已提交加入申请', accessTypeId }
  }
  const result = await joinConfirm(method, onRefused)
  if (!result) return { error: -1, msg: '取消加入', accessTypeId }
  if (result.error === 0) {
    options.onJoinResultFulfilled?.(result)
    if (accessTypeId === ACCESS.review) notify('info', '已提交加入申请')
    else await becomeMember(fid)
  }
  return { ...result, accessTypeId }
}

async function becomeMember(fid: number) {
  const { dispatch, getState } = getStore()
  // First, so that nobody takes a visitor's rights for those of the new member.
  getSingleInstance(StreamServices).getStream('UPDATE_ALL').next()
  const firstChannel = { firstChannelID: fid, inside: 1 }
  const uid = selectLoginUserId(getState())
  dispatch(multiUserSlice.actions.upsertOneForUserFirstChannel({ uid, firstChannel }))
  await getSingleInstance(NotifyConfigService).updateChannelNotifyStateByFirstChannelID(fid)
  const open = getState().common.channel
  if (open.firstChannelId !== fid || !open.secondChannelId) return
  getSingleInstance(TimServices).setMessageRead(fid, open.secondChannelId)
}

async function explainRefusal(
  fid: number,
  reply: ApiEnvelope,
  { onJoinResultFulfilled }: JoinOptions,
  accessTypeId?: number,
): Promise<boolean> {
  onJoinResultFulfilled?.({ ...reply, ...(accessTypeId !== undefined && { accessTypeId }) })
  if (reply.error === FAN_REFUSAL.notDiamondFan) {
    showDiamondDialog(liveRoomOf(fid))
    return false
  }
  const goesToRoom = await explainFanRefusal(reply, { fid, source: '1' })
  if (goesToRoom === undefined) notify('info', reply.msg || '请求失败')
  else if (goesToRoom) jumpRoom(selectFirstChannelById(getStore().getState(), fid)?.channelKey)
  return goesToRoom ?? false
}
