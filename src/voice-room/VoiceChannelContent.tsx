import { useEffect } from 'react'
import { useChannelPagePv } from '../channels/entering/page-views'
import { JoinApply } from '../channels/joining/JoinApply'
import { useCheckIsLv1Inside, useCheckIsLv1Visitor } from '../channels/me/membership'
import { useSecondChannelInfoByID } from '../channels/rooms/sub-channels'
import { useCurrentVisitChannelID } from '../channels/visit/current-visit'
import { Empty } from '../components/Empty/Empty'
import { Icon } from '../components/Icon/Icon'
import { Spinner } from '../components/Spinner/Spinner'
import { MemberList } from '../members/MemberList'
import { useService } from '../services/service-look-up'
import { useAppSelector } from '../store/app-hooks'
import { getStore } from '../store/app-store'
import { ChannelVoiceListServices } from '../voice/channel-voice-list-services'
import { voiceDots } from '../voice/voice-dots'
import { VoiceMode } from '../voice/voice-settings'
import { EnterBar } from './EnterBar'
import { GroupModeOper } from './GroupModeOper'
import { useChatColumn } from './useChatColumn'
import { useHotKeyTip } from './useHotKeyTip'
import { type MicroStatus, useMicrophoneQueue } from './useMicrophoneQueue'
import { VoiceChatRoom } from './VoiceChatRoom'
import { VoiceContent } from './VoiceContent'
import { VoiceTitle } from './VoiceTitle'
import styles from './voice-room.module.css'

/** The page of a voice room. Whoever looks at it need not talk there. */
export function VoiceChannelContent() {
  const { firstChannelId, isJoinedVoiceChannel, secondChannelId } = useCurrentVisitChannelID()
  const room = useSecondChannelInfoByID(secondChannelId)
  const isVisitor = useCheckIsLv1Visitor()
  const isMember = useCheckIsLv1Inside()
  const isEmpty = !room?.onlinePeopleNum
  const isLocked = Boolean(room?.needPassword) && !isJoinedVoiceChannel
  const [isChatClosed, toggleChat] = useChatColumn(isEmpty || isLocked)
  const queue = useMicrophoneQueue()
  useHotKeyTip()
  const list = useService(ChannelVoiceListServices)
  useEffect(() => {
    list.init({ firstChannelId, secondChannelId })
    return () => list.unmount()
  }, [list, firstChannelId, secondChannelId])
  return (
    <div className={styles.page} data-wide={isChatClosed || !isMember}>
      <VoiceTitle />
      <div className={styles.columns}>
        <div className={styles.stage}>
          <PreviewMode isEmpty={isEmpty && !isJoinedVoiceChannel} microStatus={queue.status} />
          <VoiceContent />
          {isJoinedVoiceChannel && <GroupModeOper {...queue} />}
        </div>
        {isMember && (
          <>
            <section className={styles.chat} data-closed={isChatClosed} aria-label="聊天">
              <div className={styles.messages} inert={isChatClosed}>
                <VoiceChatRoom />
              </div>
              <button
                type="button"
                aria-expanded={!isChatClosed}
                className={styles.handle}
                onClick={toggleChat}
              >
                聊天区
                <Icon type={isChatClosed ? 'lt' : 'gt'} size={12} />
              </button>
            </section>
            <div className={styles.members}>
              <MemberList pcAudio={1} />
            </div>
          </>
        )}
      </div>
      <div className={styles.bottom}>
        {isVisitor ? <JoinApply noPadding /> : !isJoinedVoiceChannel && <EnterBar />}
      </div>
    </div>
  )
}

const EMPTY_STAGE: Partial<Record<MicroStatus, string>> = {
  apply: '当前没人上麦，快点击“申请上麦”和大家聊一聊吧～',
  cancel: '已申请上麦，请耐心等待～',
}

/** Stands where the people will be. */
function PreviewMode({ isEmpty, microStatus }: { isEmpty: boolean; microStatus: MicroStatus }) {
  useChannelPagePv(({ isLeavePage, ext }) => {
    if (isLeavePage) return
    const { _need_password: _msg, ...place } = ext
    const { voiceMode: _voice_pin_mode } = getStore().getState().voiceCornerMenuStore
    voiceDots.Point_200500J04003_Expose_Dot({ ...place, _voice_pin_mode, _msg })
  })
  const isLoading = useAppSelector(({ voiceContentStore }) => voiceContentStore.isRequesting)
  const isUnanswered = useAppSelector(({ voiceContentStore }) => voiceContentStore.isUnanswered)
  const hasPeople = useAppSelector(({ voiceContentStore }) => voiceContentStore.userList.length > 0)
  const isTeam = useAppSelector(
    ({ voiceCornerMenuStore }) => voiceCornerMenuStore.voiceMode === VoiceMode.team,
  )
  if (hasPeople) return null
  if (isUnanswered) return <Empty emptyText="网络繁忙" />
  if (isLoading)
    return <Empty className={styles.loading ?? ''} icon={<Spinner />} emptyText="数据加载中..." />
  if (isTeam) return <Empty emptyText={EMPTY_STAGE[microStatus] ?? '当前没人上麦'} />
  return isEmpty && <Empty emptyText="当前没人在语音子频道，快来聊天吧～" />
}
