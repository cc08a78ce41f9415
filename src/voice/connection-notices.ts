import type { UnknownAction } from '@reduxjs/toolkit'
import { EnumBizType } from '#common/biz-types'
import { ownerOf, selectSubChannelInfoById } from '../channels/rooms/sub-channels'
import { modalConfirm } from '../components/ConfirmDialog/modal-confirm'
import { notify } from '../components/ToastHost/notify'
import { followNotices } from '../im/follow-notices'
import { selectLoginUserId } from '../signin/my-user-info'
import type { RootState } from '../start/create-store'
import { getStore, startAppListening } from '../store/app-store'
import { followRoomNotices, isOfRoom, type VoiceNotice } from './room-notices'
import { soundSlice } from './sound'
import type { VoiceChannelControlService } from './voice-channel-control-service'
import { selectVoiceChannelControl, voiceChannelControlPanelSlice } from './voice-connection'
import { SpeakStatus, ToggleMicStatusReason, VoiceMode } from './voice-settings'

const { setIsAllMute, togglePublishStreamState, updateOneConnectUserInfo, updateVoiceMode } =
  voiceChannelControlPanelSlice.actions
const { setLoundnessInStatus } = soundSlice.actions

const dispatch = (action: UnknownAction) => getStore().dispatch(action)
const connection = () => selectVoiceChannelControl(getStore().getState())
const isMe = (uid: unknown) => Number(uid) === Number(selectLoginUserId(getStore().getState()))
const includesMe = (uids: unknown) => Array.isArray(uids) && uids.some(isMe)

const { 切换为正常, 没有说话权, 被禁言 } = ToggleMicStatusReason

/** By the server's number for what a manager lets the user do. */
const RIGHTS = [
  { toggleReason: 切换为正常, speakStatus: SpeakStatus.正常 },
  { toggleReason: 被禁言, speakStatus: SpeakStatus.被禁言 },
  { toggleReason: 没有说话权, speakStatus: SpeakStatus.没有说话权 },
]
const isSilenced = (status: SpeakStatus) =>
  status === SpeakStatus.被禁言 || status === SpeakStatus.没有说话权

const MUTED = 1
const OPEN_TO_ALL = 1
const ALL_MUTED = 2
const ACCEPTED = 1
const TAKEN_DOWN = 1

/** Keeps the connection in step with what others decide about its room and its user. */
export function followConnectionNotices(control: VoiceChannelControlService): void {
  const isConnected = (notice: VoiceNotice) => isOfRoom(notice, connection().secondChannelID)
  const setSeat = ({ secondChannelId: sid }: VoiceNotice, isPublish: boolean) => {
    if (sid) dispatch(togglePublishStreamState({ sid, isPublish }))
  }

  startAppListening({
    predicate: (_action, now, before) => rightIn(now) !== rightIn(before),
    effect(_action, { getState }) {
      applyRight(rightIn(getState()))
      const { channelBanStatus } = getState().voiceContentStore.channelInfo
      if (rightIn(getState()) === MUTED)
        dispatch(setIsAllMute(Number(channelBanStatus) === ALL_MUTED))
    },
  })
  followRoomNotices(isConnected, {
    [EnumBizType.VoiceUserStatusChanged](notice) {
      const right = RIGHTS[Number(notice.voiceControlStatus)]
      if (!right) return
      const before = getStore().getState().common.sound.speakStatus
      applyRight(Number(notice.voiceControlStatus))
      const now = right.speakStatus
      const isNews = now !== before && (isSilenced(now) || isSilenced(before))
      if (isNews && control.isVoiceChannel())
        modalConfirm({ title: '提示', content: notice.toast, noCancel: true })
    },
    [EnumBizType.VoiceStatusChanged]({ status, excludeUids }) {
      if (status !== OPEN_TO_ALL && status !== ALL_MUTED) return
      const isMuted = status === ALL_MUTED
      if (control.isVoiceChannel())
        notify('info', isMuted ? '语音频道已全员闭麦' : '语音频道已全员开麦')
      if (isMuted && includesMe(excludeUids)) return
      dispatch(setIsAllMute(isMuted))
      dispatch(
        setLoundnessInStatus(
          isMuted ? { status: false, toggleReason: 被禁言 } : { toggleReason: 切换为正常 },
        ),
      )
    },
    [EnumBizType.ModeChannelType](notice) {
      const { channelType } = notice
      if (channelType !== VoiceMode.free && channelType !== VoiceMode.team) return
      dispatch(updateVoiceMode(channelType))
    },
    [EnumBizType.VoiceGroupMicroApplyResult](notice) {
      if (includesMe(notice.uids)) setSeat(notice, notice.result === ACCEPTED)
    },
    [EnumBizType.VoiceGroupLeaveMicro](notice) {
      if (isMe(notice.uid) && notice.leaveType === TAKEN_DOWN) setSeat(notice, false)
    },
  })
  followRoomNotices(() => true, {
    [EnumBizType.MuteChange]({ secondChannelId: sid, uid: id, isMute }) {
      if (!sid) return
      dispatch(updateOneConnectUserInfo({ sid, id, changes: { isAudioMuted: isMute === 1 } }))
    },
  })

  // The room may be linked in where he talks: then he belongs to the channel that owns it as well.
  const isOfChannel = ({ firstChannelId }: VoiceNotice) => {
    const { connectStatus, firstChannelID, secondChannelID } = connection()
    const room = selectSubChannelInfoById(getStore().getState(), secondChannelID)
    const channels = [firstChannelID, ownerOf(room, firstChannelID)]
    return connectStatus !== 'idle' && channels.includes(Number(firstChannelId))
  }
  followNotices({
    [EnumBizType.UserMutedStatusModified]({ muteReason, muteTime }) {
      if (muteReason && muteTime && connection().connectStatus !== 'idle')
        control.disconnectVoiceChannel('用户被全局禁言')
    },
    [EnumBizType.UserRemoveCN](notice) {
      if (!isOfChannel(notice)) return
      // In all other rooms he is told there.
      if (control.isVoiceChannel()) control.showConfirmLeaveChannelModal('你已被移出频道～')
      else control.disconnectVoiceChannel('用户被加入黑名单')
    },
    [EnumBizType.insideFirstChannel](notice) {
      if (isOfChannel(notice) && notice.inside !== 1)
        control.disconnectVoiceChannel('用户退出了当前频道，断开连接')
    },
  })
}

/** What he may do in the room where he talks, as far as that is the one that is shown. */
function rightIn(state: RootState): number | undefined {
  const { connectStatus, secondChannelID } = selectVoiceChannelControl(state)
  const { secondChannelId, voiceControlStatus } = state.voiceContentStore.channelInfo
  const isHere = connectStatus === 'connected' && Number(secondChannelId) === secondChannelID
  return isHere && voiceControlStatus !== undefined ? Number(voiceControlStatus) : undefined
}

/** 0 lets the user speak, 1 closes his microphone, 2 takes the right to speak away. */
function applyRight(voiceControlStatus = Number.NaN): void {
  const right = RIGHTS[voiceControlStatus]
  if (!right) return
  const { toggleReason } = right
  if (toggleReason === 切换为正常) {
    dispatch(setIsAllMute(false))
    dispatch(setLoundnessInStatus({ toggleReason }))
  } else dispatch(setLoundnessInStatus({ status: false, toggleReason }))
}
