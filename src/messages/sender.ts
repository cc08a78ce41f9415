import { selectLoginUser } from '../signin/my-user-info'
import type { RootState } from '../start/create-store'

/** What a message says of the user who writes it, beside his name. */
export function describeSender(state: RootState) {
  const { uid, userSubChannelInfo } = selectLoginUser(state)
  return {
    identityID: userSubChannelInfo.highestIdentityGroupId,
    showTagList: userSubChannelInfo.showTagList,
    dot: { ct: 0, did: uid, ip: '' },
  }
}
