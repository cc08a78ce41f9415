import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { createSliceHook } from '../store/slice-hook'

/** Something that a room offers beside writing. */
export interface RoomActivity {
  /** What it is; the client knows how to open some. */
  bizKey: string
  label: string
  extraData?: { url?: string | undefined } | undefined
}

/** What the pages of some activities need to know. */
export interface ActivityExtras {
  auction?: { gangId: string | number }
  gameExchange?: { cid2: string | number }
}

/** The latest news of a team-up, as its page reads them. */
export interface SquadState {
  msgType?: number
  data?: object
}

interface PipRightOperates {
  /** What the open room offers, in the server's order. */
  switchs: RoomActivity[]
  extraData: ActivityExtras
  /** Empty while no page of team-ups is open. */
  driveBlacks: SquadState
}

const initialState: PipRightOperates = { switchs: [], extraData: {}, driveBlacks: {} }

export const pipRightOperatesSlice = createSlice({
  name: 'PipRightOperates',
  initialState,
  reducers: {
    updatePipRightSwitchs(state, { payload }: PayloadAction<RoomActivity[]>) {
      state.switchs = payload
    },
    updatePipRightExtraData(state, { payload }: PayloadAction<ActivityExtras>) {
      state.extraData = payload
    },
    updateDriveBlacks(state, { payload }: PayloadAction<SquadState>) {
      state.driveBlacks = payload
    },
  },
})

export const usePipRightOperates = createSliceHook((state) => state.pipRightOperates)
