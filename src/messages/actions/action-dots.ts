import { TYPES } from '#common/im/types'
import { dot } from '../../analytics/dots'
import { selectGroupBySubChannelId } from '../../channels/sub-channel-views'
import { selectSubChannelInfoById } from '../../channels/sub-channels'
import { getStore } from '../../store/app-store'
import { readCustomData } from '../custom-data'
import type { ActionTarget } from './action-target'

const CODE = '200500J0100M'
const ANCHORS = '4'

const KINDS: Record<string, string> = {
  [TYPES.MSG_TEXT]: '1',
  [TYPES.MSG_IMAGE]: '2',
  [TYPES.MSG_FACE]: '2',
  [TYPES.MSG_VIDEO]: '3',
  [TYPES.MSG_CUSTOM]: '5',
}

function kindOf({ message }: ActionTarget): string {
  const { linkTargetTopic } = readCustomData(message)
  const hasAnchors = Array.isArray(linkTargetTopic) && linkTargetTopic.length > 0
  return hasAnchors ? ANCHORS : (KINDS[message.type ?? ''] ?? '-1')
}

/** What analytics know of a message and its room. */
export function describeTarget({ message, firstChannelId, secondChannelId }: ActionTarget) {
  const state = getStore().getState()
  const room = selectSubChannelInfoById(state, secondChannelId)
  return {
    _pinid: String(firstChannelId),
    _s_pinid: String(secondChannelId),
    _m_id: message.ID,
    _group_id: String(selectGroupBySubChannelId(state, secondChannelId) ?? ''),
    _zpindao_type: String(room?.secondChannelType ?? ''),
  }
}

const describe = (target: ActionTarget, code: number) => ({
  ...describeTarget(target),
  _m_type: kindOf(target),
  _act_type: String(code),
})

/** Tells which actions were offered, and which one was chosen. */
export const actionDots = {
  view: (target: ActionTarget, code: number) => dot.view(CODE, describe(target, code)),
  click: (target: ActionTarget, code: number) => dot.click(CODE, describe(target, code)),
}
