import { ChannelServices } from '../../channels/channel-services'
import { ChildChannelServices } from '../../channels/rooms/child-channel-services'
import { ownerOf, useSecondChannelInfoByID } from '../../channels/rooms/sub-channels'
import { useService } from '../../services/service-look-up'

export const useOwner = (firstChannelId: number, subChannelId: number) =>
  ownerOf(useSecondChannelInfoByID(subChannelId), firstChannelId)

/** Deletes a room from the channel that owns it, and tells whether it is gone. */
export function useDeleteRoom(firstChannelId: number, subChannelId: number) {
  const channels = useService(ChannelServices)
  const rooms = useService(ChildChannelServices)
  const owner = useOwner(firstChannelId, subChannelId)
  return async () => {
    const reply = await rooms.deleteSecondChannel(owner, subChannelId)
    // It may have been linked in here, and without an answer it may be gone all the same.
    if (!reply || reply.error === 0) channels.getLv2ChannelList(firstChannelId, true)
    return reply?.error === 0
  }
}
