/*
 * Passes the engine's group and topic events on to the page. A forwarded event is first written to
 * the user's log and then sent on an IPC channel with its values in one object. The class keeps no
 * state but the send function, so events are independent of each other and of their order.
 */
import type { ImGroupListener } from '#common/engines/im'
import type { NativeGroupMember, NativeTopicInfo } from '#common/engines/im-records'
import { IPC_IM_EVENT, MSGTYPES } from '#common/ipc/im'
import { imLog } from '../im-log'
import { getPrintedMsg } from '../printed-message'
import type { SendToPage } from '../send-to-page'
import { logged } from './logged'

export class ZVIMGroupListenerImp implements ImGroupListener {
  readonly #send: SendToPage

  constructor(send: SendToPage) {
    this.#send = send
  }

  OnMemberEnter(groupID: string, memberList: NativeGroupMember[]) {
    imLog.user.info('OnMemberEnter', groupID, memberList)
    this.#send(IPC_IM_EVENT.IM_ON_MEMBER_IN, { groupID, memberList })
  }

  /**
   * The engine names a single member here, while entering, inviting and kicking bring a list; the
   * page therefore gets `member` and not `memberList`.
   */
  OnMemberLeave(groupID: string, member: NativeGroupMember) {
    imLog.user.info('OnMemberLeave', groupID, member)
    this.#send(IPC_IM_EVENT.IM_ON_MEMBER_OUT, { groupID, member })
  }

  OnMemberInvited(groupID: string, opUser: NativeGroupMember, memberList: NativeGroupMember[]) {
    imLog.user.info('OnMemberInvited', groupID, opUser, memberList)
    this.#send(IPC_IM_EVENT.IM_ON_MEMBER_INVITED, { groupID, opUser, memberList })
  }

  OnMemberKicked(groupID: string, opUser: NativeGroupMember, memberList: NativeGroupMember[]) {
    imLog.user.info('OnMemberKicked', groupID, opUser, memberList)
    this.#send(IPC_IM_EVENT.IM_ON_MEMBER_KICK, { groupID, opUser, memberList })
  }

  /**
   * Shares its channel with new messages and system notifications, so `imReceiveType` is what lets
   * the page tell them apart.
   */
  OnReceiveRESTCustomData(msgType: number, groupID: string, customData: Uint8Array) {
    const imReceiveType = MSGTYPES.OnReceiveRESTCustomData
    imLog.user.info(`收到新消息-${imReceiveType}-[${groupID}]：`, msgType, customData)
    this.#send(IPC_IM_EVENT.IM_ON_RECIVE_MSSAGE, { msgType, groupID, customData, imReceiveType })
  }

  OnTopicCreatedWithID(groupID: string, topicID: string) {
    imLog.user.info('OnTopicCreatedWithID', groupID, topicID)
    this.#send(IPC_IM_EVENT.IM_ON_CREATED_TOPIC, { groupID, topicID })
  }

  /** Comes beside `OnTopicCreatedWithID`, which tells the page. */
  OnTopicCreatedWithInfo(groupID: string, { topicID }: NativeTopicInfo) {
    // Sending from here as well would announce the same topic twice.
    imLog.user.info('OnTopicCreatedWithInfo', groupID, topicID)
  }

  /**
   * One event may cover several topics, unlike creation, which names one at a time.
   */
  OnTopicDeleted(groupID: string, topicIDList: string[]) {
    imLog.user.info('OnTopicDeleted', groupID, topicIDList)
    this.#send(IPC_IM_EVENT.IM_ON_DELETE_TOPIC, { groupID, topicIDList })
  }

  OnTopicChanged(groupID: string, topic: NativeTopicInfo) {
    imLog.user.info('OnTopicChanged', groupID, topic.topicID, topic.unreadCount)
    // Undefined when the topic has no messages: the second log line is then left out, but the page
    // is still told.
    const [lastMessage] = topic.lastMessages
    if (lastMessage) imLog.user.info('OnTopicChanged, lastMsg=', getPrintedMsg(lastMessage))
    // The page gets the whole topic, `lastMessages` included, while the log above holds only ids,
    // the unread count and the printed form of one message.
    this.#send(IPC_IM_EVENT.IM_ON_TOPIC_UPDATE, topic)
  }

  /**
   * From here on the events end in the log. For the page to hear of one, its field has to give way
   * to a method that also sends.
   */
  OnMemberInfoChanged = logged('OnMemberInfoChanged')
  OnGroupCreated = logged('OnGroupCreated')
  OnGroupDismissed = logged('OnGroupDismissed')
  OnGroupRecycled = logged('OnGroupRecycled')
  OnGroupInfoChanged = logged('OnGroupInfoChanged')
  OnGroupAttributeChanged = logged('OnGroupAttributeChanged')
  OnReceiveJoinApplication = logged('OnReceiveJoinApplication')
  OnApplicationProcessed = logged('OnApplicationProcessed')
  OnGrantAdministrator = logged('OnGrantAdministrator')
  OnRevokeAdministrator = logged('OnRevokeAdministrator')
  OnQuitFromGroup = logged('OnQuitFromGroup')
}
