/*
 * Holds what the channel management dialogs share while a channel is edited: the chosen identity
 * group, its users, the mode and the ids under edit. Each reducer replaces one field as a whole
 * and merges nothing, so a caller has to pass the complete new value. Components read the slice
 * through the hook at the end.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { createSliceHook } from '../slice-hook'

/**
 * The index signature lets further fields of a group pass through the store without being declared
 * here.
 */
interface IdentityGroupInEditor {
  identityGroupId: string | number
  name?: string
  canEditMember?: boolean | number
  [field: string]: unknown
}

interface ChannelManagement {
  currentIdentityGroup: IdentityGroupInEditor
  userListInGroup: unknown[]
  editorModel: 'view' | 'edit'
  menuContext: Record<string, unknown>
  /** The group of sub-channels being edited. */
  currentEditGroupId: string | null
  /** The identity group being edited within a sub-channel. */
  currentEditSubChannelIdentityGroupId: string
  fansAttributeTypes: number[]
}

const initialState: ChannelManagement = {
  currentIdentityGroup: { identityGroupId: '' },
  userListInGroup: [],
  editorModel: 'view',
  menuContext: {},
  currentEditGroupId: null,
  currentEditSubChannelIdentityGroupId: '',
  fansAttributeTypes: [],
}

/** The dialogs in which a channel is managed. */
export const channelManageSlice = createSlice({
  name: 'channelManage',
  initialState,
  reducers: {
    // Dispatched without a payload, this goes back to the initial group, whose id is the empty
    // string. The default covers undefined, not null.
    updateCurrentIdentityGroup(
      state,
      {
        payload = initialState.currentIdentityGroup,
      }: PayloadAction<IdentityGroupInEditor | undefined>,
    ) {
      state.currentIdentityGroup = payload
    },
    // Without a payload the list becomes empty.
    updateUserListInGroup(state, { payload = [] }: PayloadAction<unknown[] | undefined>) {
      state.userListInGroup = payload
    },
    updateEditorModel(state, { payload }: PayloadAction<ChannelManagement['editorModel']>) {
      state.editorModel = payload
    },
    // Keys of the previous context that are missing from the payload are gone afterwards.
    applyMenuContext(state, { payload }: PayloadAction<Record<string, unknown>>) {
      state.menuContext = payload
    },
    applyCurrentEditGroupId(state, { payload }: PayloadAction<string | null>) {
      state.currentEditGroupId = payload
    },
    applyCurrentEditSubChannelIdentityGroupId(state, { payload }: PayloadAction<string>) {
      state.currentEditSubChannelIdentityGroupId = payload
    },
    updateFansAttributeTypes(state, { payload }: PayloadAction<number[]>) {
      state.fansAttributeTypes = payload
    },
  },
})

export const useChannelManageStore = createSliceHook((state) => state.channelManage)
