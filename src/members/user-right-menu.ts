import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { mergeState } from '../store/merge-state'

interface UserRightMenu {
  loading: boolean
  visible: boolean
  top: number
  left: number
  /** The member whose menu it is. */
  userInfo: Record<string, unknown>
  /** Keys of the entries to show. */
  rightMenus: (string | number)[]
}

const initialState: UserRightMenu = {
  loading: false,
  visible: false,
  top: 0,
  left: 0,
  userInfo: {},
  rightMenus: [],
}

/** The menu that a right click on a member opens. */
export const userRightMenuSlice = createSlice({
  name: 'userRightMenuSlice',
  initialState,
  reducers: {
    setRightMenuInfo: (state, { payload }: PayloadAction<Partial<UserRightMenu>>) =>
      mergeState(state, payload),
  },
})
