import type { MouseEvent } from 'react'
import { isVoiceType } from '#common/channel-kinds'
import { selectSubChannelInfoById } from '../../channels/rooms/sub-channels'
import { placeNow, readPlace } from '../../channels/visit/place'
import { getStore } from '../../store/app-store'
import { voiceChannelControlPanelSlice } from '../../voice/voice-connection'
import { openRoom } from './open-room'

/** A second click within this time makes it a double click. */
const DOUBLE_CLICK = 300

/** Decides what a click on a room means. The newest choice wins, wherever it is made. */
export class RoomClicks {
  #waiting: ReturnType<typeof setTimeout> | undefined

  /** Hears which room is pressed, which looks chosen before it opens. */
  constructor(private readonly onPressed: (id: number | undefined) => void) {}

  click(event: MouseEvent, id: number, groupId: number): void {
    // A key press counts as a click without a number, and never becomes a double click.
    if (event.detail > 1) return
    this.end()
    const isStillThere = placeNow()
    const open = () => {
      if (isStillThere()) openRoom(id, groupId)
      this.onPressed(undefined)
    }
    this.onPressed(id)
    if (event.detail === 0) open()
    else this.#waiting = setTimeout(open, DOUBLE_CLICK)
  }

  /** Joins the conversation of a voice room; elsewhere a double click is none. */
  doubleClick(id: number, groupId: number): void {
    this.end()
    this.onPressed(undefined)
    const { dispatch, getState } = getStore()
    if (!isVoiceType(selectSubChannelInfoById(getState(), id)?.secondChannelType)) return
    const { setAutoConnect } = voiceChannelControlPanelSlice.actions
    dispatch(setAutoConnect({ fid: readPlace().firstChannelId, sid: id, showConfirm: false }))
    openRoom(id, groupId)
  }

  end(): void {
    clearTimeout(this.#waiting)
  }
}
