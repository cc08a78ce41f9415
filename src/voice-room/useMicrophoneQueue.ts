import { union, without } from 'es-toolkit'
import { useEffect, useState } from 'react'
import { EnumBizType } from '#common/biz-types'
import { change } from '../channels/channel-api'
import { useCurrentVisitChannelID } from '../channels/visit/current-visit'
import { notify } from '../components/ToastHost/notify'
import { getSingleInstance } from '../services/service-look-up'
import { StreamServices } from '../services/streams'
import { useLoginStore } from '../signin/my-user-info'
import { useAppSelector } from '../store/app-hooks'
import { getStore } from '../store/app-store'
import { ChannelVoiceListServices } from '../voice/channel-voice-list-services'
import { followRoomNotices } from '../voice/room-notices'
import { VoiceMode } from '../voice/voice-settings'
import { ZVRTC } from '../voice/zv-rtc'

/** What the user can do next about a microphone: ask for one, take one, or give either up again. */
export type MicroStatus = 'apply' | 'enter' | 'cancel' | 'leave'

export interface MicrophoneQueue {
  status: MicroStatus
  /** Who waits for a microphone, the first one first. */
  applicants: readonly number[]
  setWaiting(isWaiting: boolean): void
}

const ACCEPTED = 1
const AT_ONCE = 1

const toUids = (uids: unknown) => (Array.isArray(uids) ? uids.map(Number) : [])

/** The microphones of the room that is shown, in team mode and while the user is in it. */
export function useMicrophoneQueue(): MicrophoneQueue {
  const { firstChannelId, secondChannelId, isJoinedVoiceChannel } = useCurrentVisitChannelID()
  const me = Number(useLoginStore('uid'))
  const isInUse = useAppSelector(
    ({ voiceCornerMenuStore }) =>
      isJoinedVoiceChannel && voiceCornerMenuStore.voiceMode === VoiceMode.team,
  )
  const isOnSeat = useAppSelector(({ voiceContentStore }) =>
    voiceContentStore.userList.some((uid) => Number(uid) === me),
  )
  const isLeading = useAppSelector(
    ({ permissionReducer }) => permissionReducer.lv2ChannelPermissionData.micromanage,
  )
  const [applicants, setApplicants] = useState<readonly number[]>([])

  useEffect(() => {
    if (!isInUse) return
    let isWanted = true
    /** Since the list was asked for. */
    const gone = new Set<number>()
    const come = (uids: readonly number[]) => setApplicants((before) => union(before, uids))
    const go = (uids: readonly number[]) => {
      for (const uid of uids) gone.add(uid)
      setApplicants((before) => without(before, ...uids))
    }
    const list = getSingleInstance(ChannelVoiceListServices)
    const unfollow = followRoomNotices(list.channelFilter, {
      [EnumBizType.VoiceGroupMicroApply]({ uid }) {
        gone.delete(Number(uid))
        come([Number(uid)])
      },
      [EnumBizType.VoiceGroupMicroApplyResult]({ uids, result, subType }) {
        go(toUids(uids))
        if (toUids(uids).includes(me)) tellResult(result === ACCEPTED, subType === AT_ONCE)
      },
      [EnumBizType.VoiceGroupCancelApply]: ({ uid }) => go([Number(uid)]),
    })
    const leaving = [
      getSingleInstance(StreamServices).subscribe('VOICE_MEMBER_LEFT', (uid) => go([uid])),
      // Also without a notice: his connection may break.
      ZVRTC.subscribe('remote_user_leaved', ({ uid }) => go([uid])),
    ]
    const room = { firstChannelId, secondChannelId }
    change<{ uid: number }[]>('audio/mic/queryApplyList', room).then((reply) => {
      if (!isWanted || reply?.error !== 0) return
      const waiting = (reply.data ?? []).map(({ uid }) => Number(uid))
      setApplicants((since) =>
        union(
          waiting.filter((uid) => !gone.has(uid)),
          since,
        ),
      )
    })
    return () => {
      isWanted = false
      unfollow()
      for (const subscription of leaving) subscription.unsubscribe()
      setApplicants([])
    }
  }, [isInUse, firstChannelId, secondChannelId, me])

  const isWaiting = applicants.includes(me)
  return {
    status: isOnSeat ? 'leave' : isLeading ? 'enter' : isWaiting ? 'cancel' : 'apply',
    applicants,
    setWaiting: (waits) =>
      setApplicants((before) => (waits ? union(before, [me]) : without(before, me))),
  }
}

/** Whoever lets others up has not applied. */
function tellResult(isAccepted: boolean, isAtOnce: boolean): void {
  const { micromanage } = getStore().getState().permissionReducer.lv2ChannelPermissionData
  if (!isAccepted) notify('info', '你的上麦申请被拒绝了。')
  else if (isAtOnce) notify('info', '已上麦')
  else if (!micromanage) notify('info', '你的上麦申请已通过。')
}
