import { TYPES } from '#common/im/types'
import { dot } from '../../analytics/dots'
import { readCustomData } from '../custom-data'
import { describePlace } from '../message-dots'
import type { ActionTarget } from './action-target'

const CODE = '200500J0100M'
const STICKER = '2'
const ANCHORS = '4'

const KINDS: Record<string, string> = {
  [TYPES.MSG_TEXT]: '1',
  [TYPES.MSG_IMAGE]: '2',
  [TYPES.MSG_VIDEO]: '3',
  [TYPES.MSG_CUSTOM]: '5',
}

function kindOf({ message }: ActionTarget): string {
  const { linkTargetTopic } = readCustomData(message)
  const hasAnchors = Array.isArray(linkTargetTopic) && linkTargetTopic.length > 0
  return hasAnchors ? ANCHORS : (KINDS[message.type ?? ''] ?? '-1')
}

export const describeTarget = ({ message, ...room }: ActionTarget) =>
  describePlace({ ...room, id: message.ID })

const describe = (target: ActionTarget, code: number) => ({
  ...describeTarget(target),
  _m_type: kindOf(target),
  _act_type: String(code),
})

/** Tells which actions were offered, and which one was chosen. Only this one names stickers. */
export const actionDots = {
  view: (target: ActionTarget, code: number) => dot.view(CODE, describe(target, code)),
  click(target: ActionTarget, code: number) {
    const isSticker = target.message.type === TYPES.MSG_FACE
    dot.click(CODE, { ...describe(target, code), ...(isSticker && { _m_type: STICKER }) })
  },
}
