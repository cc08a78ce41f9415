import { createEntityAdapter, createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { shallowEqual } from 'react-redux'
import { isChannelId } from '#common/channel-ids'
import { SubChannelGroupType } from '#common/channel-kinds'
import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'
import { selectFirstChannelById } from '../first-channels'

/** A group of sub-channels as the side bar shows it. */
export interface SubChannelGroup {
  /** Group id, ":" and first-level channel id. */
  key: string
  id: number
  belongFirstChannelId: number
  name: string
  type: number
  /** In display order. */
  sidList: number[]
  foldState?: boolean
}

const groups = createEntityAdapter({ selectId: ({ key }: SubChannelGroup) => key })

type GroupKey = string | { groupID: number; firstChannelID: number }

const toKey = (key: GroupKey) =>
  typeof key === 'string' ? key : `${key.groupID}:${key.firstChannelID}`

const holdsSubChannel = ({ sidList }: SubChannelGroup, sid: number | string) =>
  sidList.some((held) => Number(held) === Number(sid))

export const groupSlice = createSlice({
  name: 'group',
  initialState: groups.getInitialState(),
  reducers: {
    /** @offered */
    groupUpdateOne(state, { payload }: PayloadAction<{ primaryKey: string; foldState: boolean }>) {
      const { primaryKey: id, foldState } = payload
      groups.updateOne(state, { id, changes: { foldState } })
    },
    updateManyGroups: groups.updateMany,
    /** New archive groups start folded; what the user folded or unfolded stays so. */
    upsertManyGroups(state, { payload }: PayloadAction<SubChannelGroup[]>) {
      const startsFolded = ({ key, type, id, foldState }: SubChannelGroup) =>
        foldState === undefined &&
        state.entities[key]?.foldState === undefined &&
        type === SubChannelGroupType.archive &&
        id !== 0
      groups.upsertMany(
        state,
        payload.map((group) => (startsFolded(group) ? { ...group, foldState: true } : group)),
      )
    },
    toggleGroupFoldState(state, { payload: key }: PayloadAction<string>) {
      const group = state.entities[key]
      if (group) {
        group.foldState = !group.foldState
        return
      }
      const [id = 0, belongFirstChannelId = 0] = key.split(':').map(Number)
      const type = SubChannelGroupType.unknown
      groups.addOne(state, {
        key,
        id,
        belongFirstChannelId,
        name: '',
        type,
        sidList: [],
        foldState: true,
      })
    },
    removeSecondChannelFromGroup(
      state,
      { payload }: PayloadAction<{ firstChannelID: number; secondChannelID: number | string }>,
    ) {
      const firstChannelID = Number(payload.firstChannelID)
      const sid = Number(payload.secondChannelID)
      if (!isChannelId(firstChannelID)) return
      const group = Object.values(state.entities).findLast(
        (each) =>
          Number(each.belongFirstChannelId) === firstChannelID && holdsSubChannel(each, sid),
      )
      if (group) group.sidList = group.sidList.filter((held) => Number(held) !== sid)
    },
  },
})

const { selectById, selectEntities } = groups.getSelectors(
  (state: RootState) => state.channel.group,
)

export const selectGroupEntities = selectEntities

/** In display order. */
export function selectGroupListOfFirstChannel(
  state: RootState,
  firstChannelId: number,
): SubChannelGroup[] {
  const keys = selectFirstChannelById(state, firstChannelId)?.secondChannelGroupIds ?? []
  return keys
    .map((key) => selectGroupEntities(state)[key])
    .filter((group) => group !== undefined)
    .filter((group) => Number(group.belongFirstChannelId) === Number(firstChannelId))
}

/** By group id. */
export const selectGroupsOfFirstChannel = (
  state: RootState,
  firstChannelId: number,
): Record<number, SubChannelGroup> =>
  Object.fromEntries(
    selectGroupListOfFirstChannel(state, firstChannelId).map((group) => [group.id, group]),
  )

const noIds: SubChannelGroup['sidList'] = []

/**
 * In display order. Without groups it is the same list every time, so that callers see no change.
 */
export function selectSecondChannelIdsByFid(state: RootState, firstChannelId: number) {
  const keys = selectFirstChannelById(state, firstChannelId)?.secondChannelGroupIds
  return keys?.flatMap((key) => selectGroupEntities(state)[key]?.sidList ?? []) ?? noIds
}

export const useSubChannelGroupByID = (key: string | number, firstChannelID = 0) =>
  useAppSelector((state) =>
    selectById(state, toKey(typeof key === 'string' ? key : { groupID: key, firstChannelID })),
  )

/** @offered */
export const useGroupsByKeys = (keys: GroupKey[]) =>
  useAppSelector((state) => keys.map((key) => selectGroupEntities(state)[toKey(key)]), shallowEqual)
