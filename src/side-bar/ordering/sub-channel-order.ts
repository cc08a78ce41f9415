import { createSelector, createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { newestOf } from '../../channels/channel-api'
import { channelRequests } from '../../channels/channel-requests'
import { firstChannelsSlice } from '../../channels/first-channels'
import {
  groupSlice,
  type SubChannelGroup,
  selectGroupListOfFirstChannel,
} from '../../channels/rooms/groups'
import { SubChannelService } from '../../channels/rooms/sub-channel-service'
import { selectSubChannelInfoById } from '../../channels/rooms/sub-channels'
import { getSingleInstance } from '../../services/service-look-up'
import { Service } from '../../signin/service-base'
import type { RootState } from '../../start/create-store'
import { applyMoves, changesOrder, type OrderMove } from './order-moves'

type Moves = Record<number, OrderMove[]>

/** Moves that the server doesn't know yet, by first-level channel. */
export const subChannelOrderSlice = createSlice({
  name: 'subChannelOrder',
  initialState: {} as Moves,
  reducers: {
    moved(state, { payload }: PayloadAction<{ firstChannelId: number; move: OrderMove }>) {
      const moves = state[payload.firstChannelId] ?? []
      state[payload.firstChannelId] = [...moves, payload.move]
    },
    /** Saved or refused: the oldest ones are settled. */
    settled(state, { payload }: PayloadAction<{ firstChannelId: number; count: number }>) {
      const left = state[payload.firstChannelId]?.slice(payload.count) ?? []
      if (left.length > 0) state[payload.firstChannelId] = left
      else delete state[payload.firstChannelId]
    },
  },
})

const { moved, settled } = subChannelOrderSlice.actions
const none: OrderMove[] = []

/** The channel's groups as they are shown: in the newest order, with the unsaved moves. */
export const selectShownGroups = createSelector(
  [
    (state: RootState) => state.channel.group.entities,
    (state: RootState, firstChannelId: number) =>
      state.channel.firstChannels.entities[firstChannelId]?.secondChannelGroupIds,
    (state: RootState, firstChannelId: number) => state.subChannelOrder[firstChannelId] ?? none,
  ],
  (entities, keys = [], moves): SubChannelGroup[] => {
    const groups = keys.map((key) => entities[key]).filter((group) => group !== undefined)
    return moves.length > 0 ? applyMoves(groups, moves) : groups
  },
)

const BURST = 1000

/** Saves the order of groups and rooms, once for each burst of moves and one save at a time. */
export class SubChannelOrderServices extends Service {
  readonly #saving = new Set<number>()

  /** Whether the channel has a place for rooms without a group. */
  hasTop = (firstChannelId: number): boolean =>
    selectShownGroups(this.getState(), firstChannelId)[0]?.id === 0

  changes = (firstChannelId: number, move: OrderMove): boolean =>
    changesOrder(selectShownGroups(this.getState(), firstChannelId), move)

  move(firstChannelId: number, move: OrderMove): void {
    if (!this.changes(firstChannelId, move)) return
    this.dispatch(moved({ firstChannelId, move }))
    this.#saveSoon(firstChannelId)
  }

  #saveSoon(firstChannelId: number) {
    if (this.#saving.has(firstChannelId)) return
    this.#saving.add(firstChannelId)
    setTimeout(async () => {
      await this.#save(firstChannelId)
      this.#saving.delete(firstChannelId)
      if (this.#movesOf(firstChannelId).length > 0) this.#saveSoon(firstChannelId)
    }, BURST)
  }

  async #save(firstChannelId: number) {
    const moves = this.#movesOf(firstChannelId)
    if (moves.length === 0) return
    const isSaved = await this.#send(firstChannelId, moves)
    if (isSaved) {
      const newest = selectGroupListOfFirstChannel(this.getState(), firstChannelId)
      this.#store(firstChannelId, applyMoves(newest, moves))
    }
    this.dispatch(settled({ firstChannelId, count: moves.length }))
  }

  async #send(firstChannelId: number, moves: OrderMove[]): Promise<boolean> {
    const uid = this.currentUid
    // Only the whole order can be saved, with what another manager has changed.
    const newest = await newestOf(channelRequests.getGroups(firstChannelId))
    if (!newest || uid !== this.currentUid) return false
    const layout = getSingleInstance(SubChannelService)
    layout.updateSubChannelInfo(firstChannelId, newest.userSecondChannelList ?? [])
    const state = this.getState()
    const toRoom = (secondChannelId: number) => {
      const secondChannelName = selectSubChannelInfoById(state, secondChannelId)?.secondChannelName
      return { secondChannelId, secondChannelName }
    }
    const order = applyMoves(selectGroupListOfFirstChannel(state, firstChannelId), moves)
    const reply = await channelRequests.sortGroupsAndSubChannels(
      firstChannelId,
      order.map(({ id, name, sidList }) => ({
        groupId: id,
        groupName: name,
        secondChannelList: sidList.map(toRoom),
      })),
    )
    return reply?.error === 0
  }

  #store(firstChannelId: number, groups: SubChannelGroup[]) {
    this.dispatch(
      groupSlice.actions.updateManyGroups(
        groups.map(({ key, sidList }) => ({ id: key, changes: { sidList } })),
      ),
    )
    this.dispatch(
      firstChannelsSlice.actions.updateFirstChannelInfo({
        id: firstChannelId,
        changes: { secondChannelGroupIds: groups.map(({ key }) => key) },
      }),
    )
  }

  #movesOf = (firstChannelId: number) => this.getState().subChannelOrder[firstChannelId] ?? none
}
