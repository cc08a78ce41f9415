import { isLiveType } from '#common/channel-kinds'
import type { AnchorEntry, TextPayloadPart } from './parts'

/**
 * Turns the anchors of a text into parts, one after the other: the first stands for the first
 * entry, whatever their names say.
 */
export function anchorReader(entries: readonly AnchorEntry[], liveRoomKey: () => string) {
  let next = 0
  return (value: string): TextPayloadPart => {
    const entry = entries[next]
    // An entry without a type is never passed, so every later anchor is plain text too.
    if (!entry || !Number(entry.type)) return { type: 'text', value }
    next++
    const { firstChannelId, secondChannelId: key, type } = entry
    return isLiveType(Number(type))
      ? { type: '#', value, key, link: `/${liveRoomKey()}`, target: '_blank' }
      : { type: '#', value, key, link: `/channel/${firstChannelId}/${key}`, target: '_self' }
  }
}
