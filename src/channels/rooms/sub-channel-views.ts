import { createSelector } from '@reduxjs/toolkit'
import { sortBy } from 'es-toolkit'
import { shallowEqual, useStore } from 'react-redux'
import { isChannelId } from '#common/channel-ids'
import { isLiveType, isPostType, isVoiceType } from '#common/channel-kinds'
import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'
import { getStore } from '../../store/app-store'
import { selectGroupEntities, selectGroupListOfFirstChannel } from './groups'
import {
  ownerOf,
  type SecondChannelInfo,
  selectSubChannelInfoById,
  useSubChannelEntities,
} from './sub-channels'

type Id = string | number

/** In the order of the side bar; all that are known where there is no such channel id. */
export function selectSubChannelsOfFirstChannel(state: RootState, fid: Id): SecondChannelInfo[] {
  if (!isChannelId(fid)) return Object.values(state.channel.subChannel.entities)
  return selectGroupListOfFirstChannel(state, Number(fid))
    .flatMap(({ sidList }) => sidList)
    .map((sid) => selectSubChannelInfoById(state, sid))
    .filter((subChannel) => subChannel !== undefined)
}

/** The channel itself, and those whose rooms are linked in there. */
export function selectRoomOwners(state: RootState, fid: number): Set<number> {
  const rooms = selectGroupListOfFirstChannel(state, fid).flatMap(({ sidList }) => sidList)
  return new Set([fid, ...rooms.map((sid) => ownerOf(selectSubChannelInfoById(state, sid), fid))])
}

/**
 * The room that a channel opens with: one for conversations or streams only where there is no other.
 * Rooms of posts have nothing to show.
 */
export function selectOneSecondChannelIdByFirstChannelID(state: RootState, firstChannelId: number) {
  const typeOf = (sid: number) => selectSubChannelInfoById(state, sid)?.secondChannelType
  const groups = selectGroupListOfFirstChannel(state, firstChannelId)
  const rooms = sortBy(groups, [({ id }) => Number(id)]).flatMap(({ sidList }) => sidList)
  const shown = rooms.filter((sid) => !isPostType(typeOf(sid)))
  const isQuiet = (sid: number) => !isVoiceType(typeOf(sid)) && !isLiveType(typeOf(sid))
  return shown.find(isQuiet) ?? shown[0] ?? rooms[0]
}

/** @offered */
export const useSubChannelsOfFirstChannel = (fid: Id) =>
  useAppSelector((state) => selectSubChannelsOfFirstChannel(state, fid), shallowEqual)

/** @offered */
export const useSubChannelIdsOfFirstChannel = (fid: Id) =>
  useAppSelector(
    (state) =>
      selectSubChannelsOfFirstChannel(state, fid).map(({ secondChannelId }) =>
        String(secondChannelId),
      ),
    shallowEqual,
  )

/** The first group that holds each sub-channel. */
const selectGroupIdsBySubChannel = createSelector([selectGroupEntities], (groups) => {
  const ids = new Map<number, number>()
  for (const { id, sidList } of Object.values(groups).reverse()) {
    for (const sid of sidList) ids.set(Number(sid), id)
  }
  return ids
})

export const selectGroupBySubChannelId = (state: RootState, sid: Id) =>
  selectGroupIdsBySubChannel(state).get(Number(sid))

export const useQueryGroupBySubChannelId = (sid: Id) =>
  useAppSelector((state) => selectGroupBySubChannelId(state, sid))

const getSubChannelData = (sid: Id) => selectSubChannelInfoById(getStore().getState(), Number(sid))

/**
 * A getter that stays the same; the component redraws when any sub-channel changes.
 * @offered
 */
export function useGetSubChannelData() {
  useSubChannelEntities()
  return getSubChannelData
}

/**
 * Reads what was known when the component last rendered, and never makes it redraw.
 * @offered
 */
export function useSubChannelGetter() {
  const state = useStore<RootState>().getState()
  return { getSubChannel: (sid: Id) => selectSubChannelInfoById(state, Number(sid)) }
}
