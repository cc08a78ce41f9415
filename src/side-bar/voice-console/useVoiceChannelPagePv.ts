import { useEffect, useEffectEvent, useRef } from 'react'
import { describePlace, type PageView, usePageViews } from '../../channels/entering/page-views'
import { useVoiceChannelControl } from '../../voice/voice-connection'

const CONNECTED = '1'

/** Of the room where the user talks. An attempt that fails counts as a view of the last one. */
export function useVoiceChannelPagePv(callback: (view: PageView) => void): void {
  const { connectDotInfo, connectStatus, firstChannelID, secondChannelID } =
    useVoiceChannelControl()
  const { dotReady, result } = connectDotInfo
  const isTalking = connectStatus === 'connected' && dotReady && result === CONNECTED
  const hasFailed = dotReady && result !== CONNECTED
  const lastRoom = useRef({ fid: 0, sid: 0 })
  usePageViews(isTalking ? firstChannelID : 0, () => secondChannelID, callback)

  useEffect(() => {
    if (isTalking) lastRoom.current = { fid: firstChannelID, sid: secondChannelID }
  }, [isTalking, firstChannelID, secondChannelID])
  const tellFailure = useEffectEvent(() => {
    const { fid, sid } = lastRoom.current
    callback({ isLeavePage: false, event_id: 2, type: 1, ext: describePlace(fid, sid) })
  })
  useEffect(() => {
    if (hasFailed) tellFailure()
  }, [hasFailed])
}
