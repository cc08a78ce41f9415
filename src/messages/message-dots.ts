import { pczvsub } from '../analytics/pczvsub'
import { selectGroupBySubChannelId } from '../channels/sub-channel-views'
import { selectSubChannelInfoById } from '../channels/sub-channels'
import { getStore } from '../store/app-store'

export interface MessagePlace {
  firstChannelId: number
  secondChannelId: number
  /** The message's id. */
  id: string
}

export const SHOWN = 3
export const CLICKED = 1

/** Tells analytics that a message was seen or clicked. */
export function reportMessage(
  { firstChannelId, secondChannelId, id }: MessagePlace,
  event_id: typeof SHOWN | typeof CLICKED,
  ext: object,
): void {
  const state = getStore().getState()
  const type = selectSubChannelInfoById(state, secondChannelId)?.secondChannelType
  pczvsub({
    action_code: '200500J0100U',
    event_id,
    type: 1,
    ext: {
      _pinid: String(firstChannelId),
      _s_pinid: String(secondChannelId),
      _m_id: id,
      _group_id: String(selectGroupBySubChannelId(state, secondChannelId) ?? ''),
      _zpindao_type: String(type ?? ''),
      ...ext,
    },
  })
}
