import { selectGroupBySubChannelId } from '../../channels/rooms/sub-channel-views'
import type { Place } from '../../channels/visit/place'
import { getStore } from '../../store/app-store'

/** A room, as analytics name it. */
export const describeRoom = ({ firstChannelId, secondChannelId }: Place) => ({
  _pinid: String(firstChannelId),
  _s_pinid: String(secondChannelId),
  _group_id: String(selectGroupBySubChannelId(getStore().getState(), secondChannelId) ?? ''),
})
