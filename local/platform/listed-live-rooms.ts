import { uniq } from 'es-toolkit'
import type { ListedLiveRoom, State, SubChannel } from './state'

const FIRST_CATEGORY = 201

/** The categories in which somebody is streaming. */
export const liveCategories = ({ listedLiveRooms }: State): { id: number; name: string }[] =>
  uniq(listedLiveRooms.map(({ category }) => category)).map((name, index) => ({
    id: FIRST_CATEGORY + index,
    name,
  }))

/** The live rooms that a sub-channel lists. */
export function listedIn(state: State, { listed }: SubChannel): ListedLiveRoom[] {
  if (!listed) return []
  if ('liveRoomIds' in listed) {
    return state.listedLiveRooms.filter(({ id }) => listed.liveRoomIds.includes(id))
  }
  const category = liveCategories(state).find(({ id }) => id === listed.categoryId)
  return state.listedLiveRooms.filter((room) => room.category === category?.name)
}
