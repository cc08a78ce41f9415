import { OUT_EVENT } from '#common/im/events'
import { IPC_IM_EVENT } from '#common/ipc/im'
import type { EventEmitter } from '../event-emitter'
import { listen } from '../host-link'
import type { PageEvents } from './page-events'
import { fromTopicMessage } from './records/message-cpp-back'
import { toReceivedMessages } from './records/received-message'
import { toTopic } from './records/topic'
import { getGroupIDByTopicID } from './topic-ids'

/** Raises on the client what the host tells of the IM engine, with the records that pages read. */
export function relayHostEvents(client: EventEmitter<PageEvents>) {
  listen(IPC_IM_EVENT.IM_ON_RECIVE_MSSAGE, (records) =>
    client.emit(OUT_EVENT.MESSAGE_RECEIVED, [records].flat().flatMap(toReceivedMessages)),
  )
  listen(IPC_IM_EVENT.IM_ON_MODIFY_MSSAGE, (records) =>
    client.emit(OUT_EVENT.MESSAGE_MODIFIED, [records].flat().map(fromTopicMessage)),
  )
  listen(IPC_IM_EVENT.IM_ON_REVOKE_MSSAGE, (records) =>
    client.emit(OUT_EVENT.MESSAGE_REVOKED, [records].flat().map(fromTopicMessage)),
  )
  listen(IPC_IM_EVENT.IM_ON_TOPIC_UPDATE, (info) => {
    const groupID = getGroupIDByTopicID(info.topicID)
    client.emit(OUT_EVENT.TOPIC_UPDATED, { groupID, topic: toTopic(info, groupID) })
  })
  const unchanged = [
    [IPC_IM_EVENT.IM_ON_CREATED_TOPIC, OUT_EVENT.TOPIC_CREATED],
    [IPC_IM_EVENT.IM_ON_DELETE_TOPIC, OUT_EVENT.TOPIC_DELETED],
    [IPC_IM_EVENT.IM_ON_KICK_OFF, OUT_EVENT.KICKED_OUT],
    [IPC_IM_EVENT.IM_NET_STATE_CHANGE, OUT_EVENT.NET_STATE_CHANGE],
    [IPC_IM_EVENT.IM_ON_MEMBER_IN, OUT_EVENT.MEMBERIN],
    [IPC_IM_EVENT.IM_ON_MEMBER_OUT, OUT_EVENT.MEMBEROUT],
    [IPC_IM_EVENT.IM_ON_MEMBER_KICK, OUT_EVENT.MEMBERKICK],
  ] as const
  for (const [channel, name] of unchanged) listen(channel, (payload) => client.emit(name, payload))
}
