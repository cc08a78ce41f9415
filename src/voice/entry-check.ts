import { RouteService } from '../channels/entering/route-service'
import { selectFirstChannelById } from '../channels/first-channels'
import { selectByIdForMyFirstChannel } from '../channels/me/my-user-data'
import type { Lv2PermissionInfo } from '../channels/me/permission-services'
import { selectSubChannelInfoById } from '../channels/rooms/sub-channels'
import { getSingleInstance } from '../services/service-look-up'
import type { RootState } from '../start/create-store'
import { getStore } from '../store/app-store'
import { wantsToChangeRooms, wantsToGo } from './questions'
import {
  type ConnectRequest,
  selectVoiceChannelControl,
  voiceChannelControlPanelSlice,
} from './voice-connection'

/** The user may and wants to join, has thought better of it, or is told why he can't. */
type Outcome = 'welcome' | 'declined' | { refusal: string; isKnown?: boolean }

/** What stands between a room's door and its conversation. An aborted signal takes questions away. */
export async function passEntry(
  request: ConnectRequest,
  { needPassword }: Lv2PermissionInfo,
  signal: AbortSignal,
): Promise<Outcome> {
  const { firstChannelID: fid, secondChannelID: sid } = request
  if (isMutedEverywhere(getStore().getState(), fid)) {
    return { refusal: '您已被全局禁言, 无法进入' }
  }
  if (needPassword) {
    const routes = getSingleInstance(RouteService)
    const isIn = await routes.enterPasswordSubChannelHandle(fid, sid, true, signal)
    if (signal.aborted) return 'declined'
    // He knows it himself.
    if (!isIn) return { refusal: '密码校验失败, 无法进入', isKnown: true }
  }
  return (await judgeNeedContinueConnect(request, signal)) ? 'welcome' : 'declined'
}

function isMutedEverywhere(state: RootState, firstChannelId: number): boolean {
  const muteInfo = selectByIdForMyFirstChannel(state, firstChannelId)?.muteInfo
  const { muteReason, muteTime } = (muteInfo ?? {}) as { muteReason?: string; muteTime?: string }
  return Boolean(muteReason && muteTime)
}

async function judgeNeedContinueConnect(
  { firstChannelID, secondChannelID, showConfirm }: ConnectRequest,
  signal: AbortSignal,
): Promise<boolean> {
  const { dispatch, getState } = getStore()
  if (showConfirm) {
    const channel = selectFirstChannelById(getState(), firstChannelID)?.name ?? ''
    const room = selectSubChannelInfoById(getState(), secondChannelID)?.secondChannelName ?? ''
    if (!(await wantsToGo(channel, room, signal))) return false
  }
  const current = selectVoiceChannelControl(getState())
  // It was said for this room alone.
  dispatch(voiceChannelControlPanelSlice.actions.cancelSkipDoubleCheck())
  if (current.connectStatus === 'idle') return true
  if (current.secondChannelID === secondChannelID) return false
  return current.skipDoubleCheck || wantsToChangeRooms(signal)
}
