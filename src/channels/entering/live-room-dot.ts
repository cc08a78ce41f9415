import { streamDot } from '../../analytics/dots'
import { DataCenter } from '../../store/data-center'
import { LOCAL_STORAGE_FROM_TYPE } from '../../store/keys'
import type { FirstChannelInfo } from '../first-channels'

/** How analytics name a page that was opened by itself. */
const DIRECTLY = 3

function readSource(): string {
  const stored = DataCenter.localStorage.get(LOCAL_STORAGE_FROM_TYPE) ?? DIRECTLY
  const source = typeof stored === 'object' ? (stored as { source?: unknown }).source : stored
  return document.referrer ? String(source) : String(DIRECTLY)
}

/** Tells that a channel with a live room was opened, and whether somebody is on. */
export function reportLiveRoom(
  firstChannelId: number,
  { roomShowSubType = 0, showStatus }: NonNullable<FirstChannelInfo['roomInfo']>,
): void {
  const isReplay = roomShowSubType >= 3000 && roomShowSubType < 4000
  const _is_on = isReplay ? '2' : showStatus === 2 ? '0' : '1'
  const ext = { _pinid: firstChannelId, _url_source: readSource(), _is_on }
  streamDot.view('170102203', ext)
  DataCenter.localStorage.set(LOCAL_STORAGE_FROM_TYPE, { source: DIRECTLY })
}
