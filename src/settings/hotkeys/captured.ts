import { EventType } from '#common/engines/input'
import { hotKeyCode2Combi } from '#common/hotkeys/combination'

export type CapturedEvent = Parameters<
  Parameters<typeof api.hotkeyProxy.on<'onKeyboardOrMousePressed'>>[1]
>[0]

export interface CaptureRules {
  /** A key counts only together with a modifier. */
  needCombo: boolean
  disableMouseKey: boolean
}

type Captured = { keys: string[]; isMouse: boolean } | { error: string }

const MODIFIERS = /^(ctrl|shift|alt|meta)(right)?$/i

/** The combination that ends with this event, or why it is none. Most events end nothing. */
export function readCaptured(
  event: CapturedEvent,
  { needCombo, disableMouseKey }: CaptureRules,
  box: DOMRect,
): Captured | undefined {
  const isMouse = event.type === EventType.EVENT_MOUSE_RELEASED
  if (!isMouse && event.type !== EventType.EVENT_KEY_RELEASED) return undefined
  if (MODIFIERS.test(event.code) || (isMouse && (disableMouseKey || !isWithin(event, box)))) {
    return undefined
  }
  const [isTaken, holder] = api.hotkeyProxy.isHotKeyExists(event)
  if (isTaken) return { error: `快捷键与${holder?.displayName}重复` }
  const hasModifier = event.altKey || event.ctrlKey || event.metaKey || event.shiftKey
  if (!isMouse && needCombo && !hasModifier) return { error: '需要组合键' }
  return { keys: hotKeyCode2Combi(event, api.isMac()), isMouse }
}

function isWithin({ x = 0, y = 0, windowBounds }: CapturedEvent, box: DOMRect): boolean {
  const left = x - windowBounds.x
  const top = y - windowBounds.y
  return left >= box.left && left <= box.right && top >= box.top && top <= box.bottom
}
