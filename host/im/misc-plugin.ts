/*
 * Supplies the engine with the time, heartbeat data and its decision on mentions.
 */
import type { ImPlugin } from '#common/engines/im'
import { MSG_AT_IDENTITY_GROUP } from '#common/engines/im-records'
import { toBytes } from '#common/im/utf8'
import { userIdentityIdList } from '../windows/identity-groups'

/** Answers the engine's questions. */
export class ZVIMMiscPluginImp implements ImPlugin {
  GetUnixTimeMS() {
    return BigInt(Date.now())
  }

  GetHeartbeatData() {
    return { testjs: toBytes('testff') }
  }

  AutoSyncCommunity() {
    return true
  }

  /**
   * Cuts off the prefix and looks the rest up among the user's identities, whatever the group.
   */
  IsAtCustom(_groupID: string, mentionId: string) {
    return (
      mentionId.startsWith(MSG_AT_IDENTITY_GROUP) &&
      userIdentityIdList.isExists(mentionId.slice(MSG_AT_IDENTITY_GROUP.length))
    )
  }
}
