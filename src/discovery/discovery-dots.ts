import { dot } from '../analytics/dots'
import type { DiscoverChannel } from './discover-service'

const CARD = '200500J0P'

interface Place {
  channel: DiscoverChannel
  isFound: boolean
  /** In the grid, from 1. */
  position: number
}

function tell(
  send: typeof dot.click,
  codes: { list: string; search: string },
  { channel, isFound }: Place,
) {
  const { firstChannelId = '', relateCate2Id = '' } = channel
  send(isFound ? codes.search : codes.list, {
    _pinid: String(firstChannelId),
    _tag_id: String(relateCate2Id),
  })
}

const placeOf = ({ channel, position }: Place) => ({
  _pinid: String(channel.firstChannelId ?? ''),
  pos: String(position),
})

export const discoveryDots = {
  opened: () => dot.view('200500J05001'),
  searched: (_kv: string) => dot.click('200500J05004', { _kv }),
  found: (_kv: string) => dot.view('200500J05005', { _kv }),
  cardSeen(place: Place) {
    tell(dot.view, { list: '200500J05002', search: '200500J05006' }, place)
    dot.expose(CARD, placeOf(place))
  },
  cardClicked(place: Place) {
    tell(dot.click, { list: '200500J05003', search: '200500J05007' }, place)
    dot.click(CARD, placeOf(place))
  },
}
