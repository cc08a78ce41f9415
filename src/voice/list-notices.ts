import type { Subject } from 'rxjs'
import { EnumBizType } from '#common/biz-types'
import { dot } from '../analytics/dots'
import { change } from '../channels/channel-api'
import { PermissionServices } from '../channels/me/permission-services'
import { selectCurrentVisitChannelID } from '../channels/visit/current-visit'
import { modalConfirm } from '../components/ConfirmDialog/modal-confirm'
import { notify } from '../components/ToastHost/notify'
import { getSingleInstance } from '../services/service-look-up'
import { StreamServices } from '../services/streams'
import { selectLoginUserId } from '../signin/my-user-info'
import { getStore } from '../store/app-store'
import type { ChannelVoiceListServices } from './channel-voice-list-services'
import { followRoomNotices, type VoiceNotice } from './room-notices'
import { voiceCornerMenuSlice } from './voice-corner-menu'
import { voiceContentSlice } from './voice-room'
import { VoiceMode } from './voice-settings'

declare module '../services/stream-names' {
  interface Streams {
    /** Somebody has left the room, or its stage: nothing can be done with him there any more. */
    VOICE_MEMBER_LEFT: Subject<number>
  }
}

const ALL_MUTED = 2
const ACCEPTED = 1
const TAKEN_DOWN = 1

const isMe = (uid: unknown) => Number(uid) === Number(selectLoginUserId(getStore().getState()))
const toUids = (uids: unknown) => (Array.isArray(uids) ? uids.map(Number) : [])

/** Keeps the list of the room that is shown in step with what happens there. */
export function followListNotices(list: ChannelVoiceListServices): void {
  const { dispatch } = getStore()
  const { updateChallenInfo } = voiceContentSlice.actions
  const closeMicrophones = (uids: readonly number[]) => list.change(uids, { voiceStatus: 0 })

  function leaveStage(uid: number) {
    getSingleInstance(StreamServices).getStream('VOICE_MEMBER_LEFT').next(uid)
    list.setStage(list.stage.filter((one) => one !== uid))
  }

  followRoomNotices(list.channelFilter, {
    [EnumBizType.VoiceStatusChanged]({ status, excludeUids }) {
      const isMuted = status === ALL_MUTED
      const excluded = toUids(excludeUids)
      if (isMuted) closeMicrophones(list.stage.filter((uid) => !excluded.includes(uid)))
      const voiceControlStatus = Number(isMuted && !excluded.some(isMe))
      dispatch(updateChallenInfo({ channelBanStatus: isMuted ? ALL_MUTED : 1, voiceControlStatus }))
    },
    [EnumBizType.VoiceUserListChanged]({ voiceUserInfo = {} }) {
      const { total = 0, userInfo } = voiceUserInfo
      const isTeam = getStore().getState().voiceCornerMenuStore.voiceMode === VoiceMode.team
      // Somebody has been missed, or it isn't known who has a seat.
      if (isTeam || total > list.stage.length + 1) {
        list.getFirstChannelList()
        return
      }
      if (userInfo) {
        const { pos: _, ...person } = userInfo as typeof userInfo & { pos?: unknown }
        list.meet([{ ...person, voiceStatus: 0 }])
        list.setStage([...list.stage, Number(person.uid)])
      }
    },
    [EnumBizType.VoiceUserOut]: ({ voiceUserInfo }) => leaveStage(Number(voiceUserInfo?.uid)),
    [EnumBizType.VoiceUserIdentityChange]: () => void list.getFirstChannelList(),
    [EnumBizType.VoiceUserStatusChanged]({ chatControlStatus, voiceControlStatus, targetUids }) {
      if (voiceControlStatus === 1 || voiceControlStatus === 2) closeMicrophones(toUids(targetUids))
      dispatch(updateChallenInfo({ chatControlStatus }))
    },
    [EnumBizType.ModeChannelType]({ channelType }) {
      if (channelType !== VoiceMode.free && channelType !== VoiceMode.team) return
      if (selectCurrentVisitChannelID().isJoinedVoiceChannel)
        notify('info', explainMode(channelType))
      dispatch(voiceCornerMenuSlice.actions.setVoiceMode(channelType))
      list.getFirstChannelList()
    },
    [EnumBizType.VoiceGroupMicroApplyResult]({ uids, result }) {
      if (result === ACCEPTED) list.setStage([...list.stage, ...toUids(uids)])
    },
    [EnumBizType.VoiceGroupLeaveMicro]({ uid, leaveType }) {
      if (isMe(uid) && leaveType === TAKEN_DOWN) notify('info', '您已被移下麦位')
      leaveStage(Number(uid))
    },
    [EnumBizType.TeamOwnerChange](notice) {
      const { secondChannelId } = list.room
      getSingleInstance(PermissionServices).onlySetPremission(secondChannelId, true)
      if (isMe(notice.uid)) welcomeOwner(notice)
      list.getFirstChannelList()
    },
    [EnumBizType.MuteChange]: ({ uid, isMute }) => list.change([uid], { isMute }),
    [EnumBizType.VoiceGroupInviteRefuse]: ({ nickname }) =>
      void notify('info', `${nickname} 拒绝了你的上麦邀请`),
  })
  followRoomNotices(() => true, { [EnumBizType.VoiceGroupInvite]: invite })
}

/** Whoever can change it needs no explanation. */
function explainMode(mode: VoiceMode): string {
  const { voiceChangeMode } = getStore().getState().permissionReducer.lv2ChannelPermissionData
  if (mode === VoiceMode.free)
    return voiceChangeMode ? '当前模式已切换为自由模式' : '当前为自由模式，可自由开麦，畅所欲言。'
  return voiceChangeMode
    ? '当前模式已切换为组队模式'
    : '当前为组队模式，下麦后想再次上麦请点击“申请上麦”。'
}

const placeOf = ({ firstChannelId, secondChannelId }: VoiceNotice) => ({
  _pinid: String(firstChannelId ?? ''),
  _s_pinid: String(secondChannelId ?? ''),
})

let closeWelcome = () => {}

function welcomeOwner(notice: VoiceNotice) {
  closeWelcome()
  closeWelcome = modalConfirm({
    title: '您已成为房主',
    content: '房主拥有修改语音模式、禁止成员开麦、管理上下麦、\n踢人、转让房主的权限。',
    noCancel: true,
    width: 420,
  })
  const { identityGroupType: _user_role } =
    getStore().getState().voiceContentStore.userInfo[Number(notice.uid)] ?? {}
  dot.expose('200500J0400B', { ...placeOf(notice), _user_role })
}

let closeInvitation = () => {}

/** To the microphone of any room. Only the latest invitation waits for an answer. */
function invite(notice: VoiceNotice) {
  const { firstChannelId, secondChannelId, nickname } = notice
  const reply = (status: 1 | 2) => () => {
    const fields = { firstChannelId, secondChannelId, status }
    change('audio/user/inviteStatus', fields, { failure: '请求失败' })
    dot.click('200500J0400E', { ...placeOf(notice), _click_results: String(status) })
  }
  closeInvitation()
  dot.expose('200500J0400D', placeOf(notice))
  closeInvitation = modalConfirm({
    title: '上麦邀请',
    content: `${nickname} 邀请您上麦`,
    okText: '同意',
    cancelText: '拒绝',
    onOk: reply(1),
    onCancel: reply(2),
  })
}
