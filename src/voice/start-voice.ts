import { isAnyOf } from '@reduxjs/toolkit'
import { isVoiceType } from '#common/channel-kinds'
import { fillRoomPorts } from '../channels/entering/room-ports'
import { selectByIdForMyFirstChannel } from '../channels/me/my-user-data'
import { groupSlice } from '../channels/rooms/groups'
import { ownerOf, selectSubChannelInfoById } from '../channels/rooms/sub-channels'
import { selectCurrentVisitChannelID } from '../channels/visit/current-visit'
import { channelSlice } from '../channels/visit/visited-channel'
import { getSingleInstance } from '../services/service-look-up'
import type { RootState } from '../start/create-store'
import { getStore, startAppListening } from '../store/app-store'
import { ChannelVoiceListServices } from './channel-voice-list-services'
import { followConnectionNotices } from './connection-notices'
import { followEngine } from './engine-events'
import { EngineSettings } from './engine-settings'
import { followSwitches } from './sound-effects'
import { followSpeakers } from './speaking-users'
import { VoiceChannelControlService } from './voice-channel-control-service'
import {
  connectVoiceChannel,
  selectVoiceChannelControl,
  toggleLoundnessInStatusAction,
  voiceChannelControlPanelSlice,
} from './voice-connection'

const { clearAutoConnect, setAutoConnect, skipDoubleCheck } = voiceChannelControlPanelSlice.actions

/** From now on the page can talk, as long as it lives. */
export function startVoice(): void {
  const control = getSingleInstance(VoiceChannelControlService)
  control.resetMicrophone()
  control.syncDevices()
  followSwitches()
  followSpeakers()
  followEngine(control, new EngineSettings())
  followConnectionNotices(control)
  followWishes(control)
}

function followWishes(control: VoiceChannelControlService) {
  startAppListening({
    actionCreator: connectVoiceChannel,
    effect: ({ payload }) => control.connectVoiceChannel(payload),
  })
  startAppListening({
    actionCreator: toggleLoundnessInStatusAction,
    effect: ({ payload }) => control.toggleLoundnessInStatus(payload),
  })
  startAppListening({
    predicate: (_action, state) => isAwaited(state),
    effect(_action, { dispatch, getState }) {
      const { autoConnect } = selectVoiceChannelControl(getState())
      if (!autoConnect) return
      dispatch(clearAutoConnect())
      const { fid: firstChannelID, sid: secondChannelID, showConfirm } = autoConnect
      dispatch(connectVoiceChannel({ firstChannelID, secondChannelID, showConfirm }))
    },
  })
  // Whoever has gone elsewhere only looks when he comes back.
  startAppListening({
    matcher: isAnyOf(
      channelSlice.actions.hasEnterChannel,
      channelSlice.actions.clearVisiteChannelInfo,
    ),
    effect(_action, { dispatch, getState }) {
      const { autoConnect } = selectVoiceChannelControl(getState())
      const { secondChannelId } = selectCurrentVisitChannelID(getState())
      if (autoConnect && autoConnect.sid !== secondChannelId) dispatch(clearAutoConnect())
    },
  })
  // Whoever knows the password has said where he wants to go.
  fillRoomPorts({
    voicePasswordAccepted(fid, sid) {
      const { dispatch } = getStore()
      dispatch(skipDoubleCheck())
      dispatch(setAutoConnect({ fid, sid, showConfirm: false }))
    },
  })
  // At once: whoever looks at a deleted room reads that first, and would be heard until he has.
  startAppListening({
    actionCreator: groupSlice.actions.removeSecondChannelFromGroup,
    effect({ payload }, { getState }) {
      const sid = Number(payload.secondChannelID)
      const list = getSingleInstance(ChannelVoiceListServices)
      if (list.room.secondChannelId === sid) list.unmount()
      if (selectVoiceChannelControl(getState()).secondChannelID !== sid) return
      if (control.isVoiceChannel()) control.disconnectVoiceChannel('subChannel be removed')
      // Nothing else tells whoever looks elsewhere that nobody hears him any more.
      else control.showConfirmLeaveChannelModal('该子频道不存在')
    },
  })
}

/** Whether the user has come into the room where he wants to talk. Only members may. */
function isAwaited(state: RootState): boolean {
  const { autoConnect } = selectVoiceChannelControl(state)
  if (!autoConnect) return false
  const { firstChannelId, secondChannelId, isEntered } = selectCurrentVisitChannelID(state)
  const isThere =
    isEntered && autoConnect.fid === firstChannelId && autoConnect.sid === secondChannelId
  if (!isThere) return false
  const room = selectSubChannelInfoById(state, secondChannelId)
  const owner = ownerOf(room, firstChannelId)
  return (
    isVoiceType(room?.secondChannelType) &&
    Boolean(selectByIdForMyFirstChannel(state, owner)?.inside)
  )
}
