import { isVoiceType } from '#common/channel-kinds'
import { CommonServices } from '../../channels/common-services'
import { selectIsMuted } from '../../channels/me/my-user-data'
import { selectSubChannelInfoById } from '../../channels/rooms/sub-channels'
import { selectCurrentVisitChannelID } from '../../channels/visit/current-visit'
import { getSingleInstance } from '../../services/service-look-up'
import { selectLoginUser } from '../../signin/my-user-info'
import type { RootState } from '../../start/create-store'
import { dc } from '../room-to-dos'
import type { ActionTarget } from './action-target'

/** What decides which actions a message offers to the user now. */
export interface Standing {
  isMember: boolean
  maySpeak: boolean
  /** Whoever may write has them, and in a voice room also who may not, unless its chat is closed to him. */
  hasMenus: boolean
  mayRevoke: boolean
  mayPin: boolean
  /** To-dos are made of it, but in no voice room. */
  mayPlan: boolean
  /** Slow mode lets him write again later. */
  isWaiting: boolean
  /** The platform lets him write nowhere. */
  isMuted: boolean
  isOwn: boolean
  isPinned: boolean
  isToDo: boolean
}

/** The open to-do that a message of the open room is. */
export const toDoOf = ({ sequence }: ActionTarget['message']) =>
  dc.last('todoList')?.todoList.find(({ todoMsgId }) => Number(todoMsgId) === sequence)

/** Nothing where a message can't be acted on: unsent ones, and those of a voice room not joined. */
export function standingTo(
  { message, firstChannelId, secondChannelId }: ActionTarget,
  state: RootState,
): Standing | undefined {
  const room = selectSubChannelInfoById(state, secondChannelId)
  const isInVoice = isVoiceType(room?.secondChannelType)
  const isOutside = isInVoice && !selectCurrentVisitChannelID(state).isJoinedVoiceChannel
  if (message.status !== 'success' || message.isRevoked || isOutside) return undefined
  const { timUid, userSubChannelInfo } = selectLoginUser(state)
  const rights = state.permissionReducer.lv2ChannelPermissionData
  const isMember = Boolean(userSubChannelInfo.inside)
  const { chatControlStatus } = state.voiceContentStore.channelInfo
  const isChatOpen = isInVoice && Number(chatControlStatus) === 0
  const { serverNow } = getSingleInstance(CommonServices)
  return {
    isMember,
    maySpeak: isMember && rights.chatSpeak,
    hasMenus: isMember && (rights.chatSpeak || isChatOpen),
    mayRevoke: rights.messageRevoke,
    mayPin: rights.messageTop,
    mayPlan: rights.toDo && !isInVoice,
    isWaiting: state.editorStore.slowSpeedLimitTime * 1000 > serverNow(),
    isMuted: selectIsMuted(state, firstChannelId),
    isOwn: message.from === timUid,
    isPinned: Number(state.topMessage.currentTopMsg?.msgSeq) === message.sequence,
    isToDo: toDoOf(message) !== undefined,
  }
}
