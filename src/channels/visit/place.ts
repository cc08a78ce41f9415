import { getStore } from '../../store/app-store'

export interface Place {
  firstChannelId: number
  secondChannelId: number
}

export const readPlace = (): Place => {
  const { firstChannelId, secondChannelId } = getStore().getState().common.channel
  return { firstChannelId, secondChannelId }
}

/** Tells from now on whether the user is still where he is now. */
export function placeNow(): () => boolean {
  const place = readPlace()
  return () => {
    const { firstChannelId, secondChannelId } = readPlace()
    return firstChannelId === place.firstChannelId && secondChannelId === place.secondChannelId
  }
}
