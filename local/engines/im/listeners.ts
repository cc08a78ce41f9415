/*
 * Turns the platform's chat events into calls on the host's listeners. Events are sorted into new
 * messages, changed messages and announcements; announcements are sorted again by their own type,
 * those about members in a last step. Records take their native form on the way. Every listener is
 * optional: where one is missing, its call is skipped without an error.
 */
import type {
  ImConnectionListener,
  ImGroupListener,
  ImMessageListener,
  ImSimpleMessageListener,
} from '#common/engines/im'
import { type NativeIMMessage, ZVIMElemType } from '#common/engines/im-records'
import { toNativeMember, toNativeMessage } from '#common/im/native-records'
import type { Announcement, ChatEvent } from '#common/im/protocol'
import { toBytes } from '#common/im/utf8'

/** The host's listeners, as far as it has added them. */
export interface Listeners {
  connection?: ImConnectionListener
  simple?: ImSimpleMessageListener
  group?: ImGroupListener
  message?: ImMessageListener
}

/**
 * Given as the sender of notices that are not addressed to a group.
 */
const SYSTEM = 'admin'

export function tellListeners(listeners: Listeners, event: ChatEvent): void {
  switch (event.type) {
    case 'message':
      tellNewMessage(listeners, toNativeMessage(event.message))
      break
    case 'change':
      tellChange(listeners, toNativeMessage(event.message))
      break
    default:
      // Whatever is neither a new nor a changed message carries `to` and an announcement, which
      // the parameter type of tellAnnouncement relies on.
      tellAnnouncement(listeners, event)
  }
}

function tellChange({ message: listener }: Listeners, message: NativeIMMessage): void {
  // A revoked message arrives as a change as well; only this flag tells it from an edited one.
  if (message.isRevoke) listener?.OnRecvMessageRevoked(message)
  else listener?.OnRecvMessageModified(message)
}

function tellNewMessage({ message: listener, simple }: Listeners, message: NativeIMMessage): void {
  // This listener hears of every new message, whatever it contains. The simple one below hears
  // only of texts and custom messages.
  listener?.OnRecvNewMessage(message)
  const { groupID, sender, elemList } = message
  const id = String(message.msgID)
  // The first element alone decides for the simple listener: a text followed by an image is told
  // as a text, an image followed by a text not at all. An empty list gives undefined, which
  // matches neither case.
  const [element] = elemList
  if (element?.elemType === ZVIMElemType.ZVIM_ELEM_TYPE_TEXT) {
    simple?.OnRecvGroupTextMessage(id, groupID, sender, element.text)
  } else if (element?.elemType === ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM) {
    simple?.OnRecvGroupCustomMessage(id, groupID, sender, element.data ?? toBytes(''))
  }
}

function tellAnnouncement(
  { connection, group }: Listeners,
  { to, announcement }: Extract<ChatEvent, { to: unknown }>,
): void {
  // `to` is an object only where a group is addressed; otherwise it is a plain value such as
  // 'all'.
  const groupId = typeof to === 'object' ? to.groupId : ''
  switch (announcement.type) {
    case 'notice': {
      const { bizType, data } = announcement
      // bizType is sent twice, as an argument of its own and inside the JSON text.
      const text = toBytes(JSON.stringify({ bizType, data }))
      // The audience picks the method: a group, everybody, or else this user alone.
      if (groupId) group?.OnReceiveRESTCustomData(bizType, groupId, text)
      else if (to === 'all') connection?.OnAllSystemNotification(bizType, SYSTEM, text)
      else connection?.OnUserSystemNotification(bizType, SYSTEM, text)
      break
    }
    case 'topicCreated':
      group?.OnTopicCreatedWithID(groupId, announcement.topicId)
      break
    case 'topicsDeleted':
      group?.OnTopicDeleted(groupId, announcement.topicIds)
      break
    default:
      // The types left over all carry members, so tellMembers can convert the list before it looks
      // at the type.
      tellMembers(group, groupId, announcement)
  }
}

function tellMembers(
  listener: ImGroupListener | undefined,
  groupId: string,
  announcement: Extract<Announcement, { members: unknown }>,
): void {
  const members = announcement.members.map(toNativeMember)
  switch (announcement.type) {
    case 'membersEntered':
      listener?.OnMemberEnter(groupId, members)
      break
    case 'membersLeft':
      // The listener takes a single member here, so two leaving members make two calls and an
      // empty list makes none.
      for (const member of members) listener?.OnMemberLeave(groupId, member)
      break
    case 'membersInvited':
      listener?.OnMemberInvited(groupId, toNativeMember(announcement.operator), members)
      break
    // Only 'membersKicked' is left, which has an operator just as an invitation does.
    default:
      listener?.OnMemberKicked(groupId, toNativeMember(announcement.operator), members)
  }
}
