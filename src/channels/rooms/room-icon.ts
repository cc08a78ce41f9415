import { isLiveType, isVoiceType } from '#common/channel-kinds'
import type { IconType } from '../../components/Icon/Icon'

/** The symbol that stands before a room's name. */
export function roomIcon(type: number | undefined): IconType {
  if (isLiveType(type)) return 'sub-channel-item-5'
  return isVoiceType(type) ? 'sub-channel-item-3' : 'sub-channel-item-1'
}
