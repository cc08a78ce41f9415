import { LOCAL_MSG_MERGE_TYPE, MSG_TYPE } from '../../im/element-numbers'
import type { TextPayloadPart } from './parts'

const { TEXT, FACE, IMG_OR_VIDEO, HASH_LINK } = LOCAL_MSG_MERGE_TYPE
const { TIMTextElem, CustomTextAtElem, TIMImageElem, TIMVideoFileElem, TIMFaceElem } = MSG_TYPE

/** Which neighbours a message may stand with under one header. */
export function mergeTypeOf(
  kind: number,
  isSticker: boolean,
  readText: () => readonly TextPayloadPart[],
): number[] {
  if (isSticker || kind === TIMFaceElem) return [FACE]
  if (kind === TIMImageElem || kind === TIMVideoFileElem) return [IMG_OR_VIDEO]
  if (kind !== TIMTextElem && kind !== CustomTextAtElem) return []
  const parts = readText()
  if (parts.length === 0) return []
  if (!parts.some(({ type }) => type === '#')) return [TEXT]
  return parts.length === 1 ? [HASH_LINK] : [TEXT, HASH_LINK]
}
