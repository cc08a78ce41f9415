import type { OUT_EVENT } from '#common/im/events'
import type { ImEvents, IPC_IM_EVENT } from '#common/ipc/im'
import type { Group } from './records/group'
import type { MessageCppBack } from './records/message-cpp-back'
import type { Topic } from './records/topic'

type OutEvent = (typeof OUT_EVENT)[keyof typeof OUT_EVENT]
type HostEvent = typeof IPC_IM_EVENT

interface Payloads {
  onMessageReceived: MessageCppBack[]
  onMessageModified: MessageCppBack[]
  onMessageRevoked: MessageCppBack[]
  onGroupListUpdated: Group[]
  onTopicUpdated: { groupID: string; topic: Topic }
  onTopicCreated: ImEvents[HostEvent['IM_ON_CREATED_TOPIC']]
  onTopicDeleted: ImEvents[HostEvent['IM_ON_DELETE_TOPIC']]
  kickedOut: ImEvents[HostEvent['IM_ON_KICK_OFF']]
  netStateChange: ImEvents[HostEvent['IM_NET_STATE_CHANGE']]
  memberIn: ImEvents[HostEvent['IM_ON_MEMBER_IN']]
  memberOut: ImEvents[HostEvent['IM_ON_MEMBER_OUT']]
  memberKick: ImEvents[HostEvent['IM_ON_MEMBER_KICK']]
}

/** What the IM client's events carry; those not named here carry nothing. */
export type PageEvents = {
  [Name in OutEvent]: Name extends keyof Payloads ? Payloads[Name] : undefined
}
