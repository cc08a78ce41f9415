import { selectGroupBySubChannelId } from '../../channels/sub-channel-views'
import { selectSubChannelInfoById } from '../../channels/sub-channels'
import { getStore } from '../../store/app-store'
import type { Room } from './send-message'

/** Where something is written, as analytics name it. */
export const describeRoom = ({ firstChannelId: _pinid, secondChannelId: _s_pinid }: Room) => ({
  _pinid,
  _s_pinid,
  _group_id: selectGroupBySubChannelId(getStore().getState(), _s_pinid) ?? '',
})

export const typeOfRoom = ({ secondChannelId }: Room) =>
  selectSubChannelInfoById(getStore().getState(), secondChannelId)?.secondChannelType ?? ''
