import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { mergeState } from '../store/merge-state'
import type { UserCardInfo } from './user-card-info'

interface UserCard {
  firstChannelId: number | string
  secondChannelId: number | string
  loading: boolean
  visible: boolean
  posX: number
  posY: number
  cardInfo: (UserCardInfo & { hashId: string }) | null
  /** Hashed id of the user shown. */
  activeHashId: string
}

const initialState: UserCard = {
  firstChannelId: '',
  secondChannelId: '',
  loading: false,
  visible: false,
  posX: 0,
  posY: 0,
  cardInfo: null,
  activeHashId: '',
}

export const userCardSlice = createSlice({
  name: 'userCardSlice',
  initialState,
  reducers: {
    update: (state, { payload }: PayloadAction<Partial<UserCard>>) => mergeState(state, payload),
  },
})
