import { streamDot } from '../../analytics/dots'
import type { PopupPlace } from '../../components/Popup/Popup'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { getSingleInstance } from '../../services/service-look-up'
import { LOCAL_ARRAY_EMOJIS } from '../../text/emojis'
import { describeTarget } from '../actions/action-dots'
import type { ActionTarget } from '../actions/action-target'

export interface PickerRequest {
  at: PopupPlace
  target: ActionTarget
}

export const PICKER_WIDTH = 316

/** Lets the user choose a reaction, beside what he clicked: its right edges meet. */
export function showReactionPicker(target: ActionTarget, { right, top, height }: DOMRect): void {
  const at = { x: right - PICKER_WIDTH, y: top, height }
  getSingleInstance(InteractServices).emit('SHOW_EMOJI_FLOAT_PANEL', { at, target })
  const { _zpindao_type: _, ...place } = describeTarget(target)
  const offered = LOCAL_ARRAY_EMOJIS.map(({ id }) => id).join(',')
  streamDot.expose('11010220200E', { ...place, _make_emo_id: offered })
}
