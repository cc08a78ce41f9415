import { zvsub2 } from '../../analytics/stream-dots'
import { selectGroupBySubChannelId } from '../../channels/rooms/sub-channel-views'
import { selectSubChannelInfoById } from '../../channels/rooms/sub-channels'
import { getStore } from '../../store/app-store'
import type { Room } from './send-message'

export const CLICKED = 1
export const SHOWN = 3

/** Tells analytics what the user does where he writes. */
export function reportInput(
  { firstChannelId, secondChannelId }: Room,
  action_code: string,
  ext: Record<string, string>,
  { event_id = CLICKED, type = 1 } = {},
): void {
  const _group_id = String(selectGroupBySubChannelId(getStore().getState(), secondChannelId) ?? '')
  const place = { _pinid: String(firstChannelId), _s_pinid: String(secondChannelId), _group_id }
  zvsub2({ action_code, event_id, type, ext: { ...place, ...ext } })
}

export const typeOfRoom = ({ secondChannelId }: Room) =>
  String(selectSubChannelInfoById(getStore().getState(), secondChannelId)?.secondChannelType ?? '')
