import type { Place } from '../channels/visit/place'
import type { SystemNotice } from '../im/im-observables'
import type { SquadState } from './pip-right-operates'

/** The squad of a team-up has changed: the notice says how. */
const SQUAD = 30

/** What a notice says. The client adds the message that brought it. */
export const contentOf = ({ originMessage: _, ...content }: SystemNotice): object => content

export function toSquadState({ msgType, ...notice }: SystemNotice): SquadState {
  const data = Number(msgType) === SQUAD ? contentOf(notice) : {}
  return { msgType: Number(msgType) || 0, data }
}

/** Auctions are held in some rooms of a channel. */
export const isAuctionIn = (
  { firstChannelId, secondChannelIdList }: SystemNotice,
  place: Place,
): boolean =>
  firstChannelId === place.firstChannelId &&
  Array.isArray(secondChannelIdList) &&
  secondChannelIdList.some((id) => Number(id) === place.secondChannelId)
