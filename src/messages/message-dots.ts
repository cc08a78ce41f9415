import { dot } from '../analytics/dots'
import { selectGroupBySubChannelId } from '../channels/rooms/sub-channel-views'
import { selectSubChannelInfoById } from '../channels/rooms/sub-channels'
import { getStore } from '../store/app-store'

export interface MessagePlace {
  firstChannelId: number
  secondChannelId: number
  /** The message's id. */
  id: string
}

export const SHOWN = 3
export const CLICKED = 1

/** Where a message stands, as analytics name it. */
export function describePlace({ firstChannelId, secondChannelId, id }: MessagePlace) {
  const state = getStore().getState()
  const type = selectSubChannelInfoById(state, secondChannelId)?.secondChannelType
  return {
    _pinid: String(firstChannelId),
    _s_pinid: String(secondChannelId),
    _m_id: id,
    _group_id: String(selectGroupBySubChannelId(state, secondChannelId) ?? ''),
    _zpindao_type: String(type ?? ''),
  }
}

/** Tells analytics that a message was seen or clicked. */
export function reportMessage(
  place: MessagePlace,
  event_id: typeof SHOWN | typeof CLICKED,
  ext: object,
): void {
  const action_code = '200500J0100U'
  dot.report(action_code, event_id, { ...describePlace(place), ...ext })
}
