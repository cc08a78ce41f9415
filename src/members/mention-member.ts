import { UserServices } from '../channels/user-services'
import { readPlace } from '../channels/visit/place'
import { getSingleInstance } from '../services/service-look-up'
import { chatPort } from './chat-port'
import type { Id, UserCardInfo } from './user-card-info'

const SHOWN = ['nickname', 'channelNickname', 'userType', 'headUrl'] as const

interface Mentioned extends Pick<UserCardInfo, (typeof SHOWN)[number]> {
  firstChannelId: Id
  secondChannelId: Id
  hashUid: string
}

/** Mentions him in the input bar of the room where he was clicked, if the user is still there. */
export async function mentionMember(member: Mentioned): Promise<void> {
  const { firstChannelId, secondChannelId, hashUid } = member
  const newest = await getSingleInstance(UserServices).getNewName(firstChannelId, hashUid)
  if (readPlace().secondChannelId !== Number(secondChannelId)) return
  const { nickname, channelNickname } = { ...member, ...newest }
  const name = channelNickname || nickname || ''
  const { userType, headUrl } = member
  chatPort.mention({ id: hashUid, name, userType, headUrl })
}
