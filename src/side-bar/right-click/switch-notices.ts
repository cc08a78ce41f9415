import { dot } from '../../analytics/dots'
import { SubChannelListServices } from '../../channels/rooms/sub-channel-list-services'
import { getSingleInstance } from '../../services/service-look-up'

/** Marks switches that were made in the side bar. */
const SIDE_BAR = 2

export function switchNotices(firstChannelId: number, rooms: number[], isOn: boolean): void {
  getSingleInstance(SubChannelListServices).updateSubChannelMessageNotifyState({
    firstChannelId,
    secondChannelIds: rooms,
    notifyStatus: Number(isOn),
    source: SIDE_BAR,
  })
  const ext = { _pinid: firstChannelId, _s_pinid: rooms[0], _is_open: isOn ? 1 : 2 }
  dot.click('200500J01006', ext)
}
