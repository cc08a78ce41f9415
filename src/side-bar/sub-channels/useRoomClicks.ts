import { type MouseEvent, useEffect, useRef, useState } from 'react'
import { isVoiceType } from '#common/channel-kinds'
import { useCurrentVisitChannelID } from '../../channels/current-visit'
import { placeNow, readPlace } from '../../channels/place'
import { selectSubChannelInfoById } from '../../channels/sub-channels'
import { getStore } from '../../store/app-store'
import { voiceChannelControlPanelSlice } from '../../voice/voice-connection'
import { openRoom } from './open-room'

/** A second click within this time makes it a double click. */
const DOUBLE_CLICK = 300

/** Decides what a click on a room means. The newest choice wins, wherever it is made. */
export function useRoomClicks() {
  const { secondChannelId } = useCurrentVisitChannelID()
  const [pressed, setPressed] = useState<number>()
  const waiting = useRef<ReturnType<typeof setTimeout>>(undefined)
  // biome-ignore lint/correctness/useExhaustiveDependencies: what opens now is what was chosen last
  useEffect(() => setPressed(undefined), [secondChannelId])
  useEffect(() => () => clearTimeout(waiting.current), [])

  function click(event: MouseEvent, id: number, groupId: number) {
    // A key press counts as a click without a number, and never becomes a double click.
    if (event.detail > 1) return
    clearTimeout(waiting.current)
    const isStillThere = placeNow()
    const open = () => {
      if (isStillThere()) openRoom(id, groupId)
      setPressed(undefined)
    }
    setPressed(id)
    if (event.detail === 0) open()
    else waiting.current = setTimeout(open, DOUBLE_CLICK)
  }

  /** Joins the conversation of a voice room; elsewhere a double click is none. */
  function doubleClick(id: number, groupId: number) {
    clearTimeout(waiting.current)
    setPressed(undefined)
    const { dispatch, getState } = getStore()
    if (!isVoiceType(selectSubChannelInfoById(getState(), id)?.secondChannelType)) return
    const { firstChannelId: fid } = readPlace()
    const { setAutoConnect } = voiceChannelControlPanelSlice.actions
    dispatch(setAutoConnect({ fid, sid: id, showConfirm: false }))
    openRoom(id, groupId)
  }

  return { chosen: pressed ?? secondChannelId, click, doubleClick }
}
