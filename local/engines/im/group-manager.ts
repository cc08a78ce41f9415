/*
 * Answers the host's questions about groups and topics by asking the platform over the session's
 * line, then turns the replies into native records.
 */
import type { ImGroupManager } from '#common/engines/im'
import type { NativeGroupInfo, TopicReply } from '#common/engines/im-records'
import { toNativeGroup } from '#common/im/native-records'
import type { Session } from './session'

export class GroupManager implements ImGroupManager {
  constructor(private session: Session) {}

  async GetJoinedCommunityList(): Promise<NativeGroupInfo[]> {
    const groups = await this.session.line.ask('groups', {})
    return groups.map((group) => toNativeGroup(group, this.session.reader))
  }

  async GetTopicInfoList(groupID: string, topicIDs: string[]): Promise<TopicReply[]> {
    // Loads the whole group and puts it into the session's topics, however few ids are wanted.
    const topics = await this.session.loadTopics(groupID)
    // An empty id list asks for all topics. An id that the platform doesn't return is left out of
    // the answer, without an error entry.
    return topics
      .filter(({ id }) => topicIDs.length === 0 || topicIDs.includes(id))
      .map((topic) => ({ errorCode: 0, topicInfo: this.session.toNative(topic) }))
  }
}
