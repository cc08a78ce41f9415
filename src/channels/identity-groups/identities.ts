import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import type { RoleGroupType } from '#common/identity-groups'
import { mergeState } from '../../store/merge-state'

/** An identity group as the server lists it. */
export interface IdentityGroupItem {
  /** Absent in the one entry that stands for the administrators of all sub-channels. */
  identityGroupId?: string
  /** Escaped for HTML. */
  name: string
  color: string
  type: RoleGroupType
  createType: number
  /** Number of members. */
  count: number
  /** What the signed-in user may do with the group. */
  canDel: boolean
  canEdit: boolean
  canEditColor: boolean
  canEditMember: boolean
  canEditTagName: boolean
  subChannelAdminCount?: number
  subChannelAdminColor?: string
}

export interface Identities {
  isLoading: boolean
  identities: IdentityGroupItem[]
  subChannelAdminCount: number
  subChannelAdminColor: string
  visitorViewSubChannelList: unknown[]
}

const initialState: Identities = {
  isLoading: true,
  identities: [],
  subChannelAdminCount: 0,
  subChannelAdminColor: '',
  visitorViewSubChannelList: [],
}

/** The identity groups of the channel under management. */
export const identitiesSlice = createSlice({
  name: 'Identities',
  initialState,
  reducers: {
    updateIdentities: (state, { payload }: PayloadAction<Partial<Identities>>) =>
      mergeState(state, payload),
  },
})
