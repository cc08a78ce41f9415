import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { DIY_IDENTITY_GROUP_USER_TYPE } from '#common/identity-groups'
import type { IdentityGroupItem } from '../channels/identity-groups/identities'
import type { FansAttributeCondition } from '../channels/identity-groups/records'
import { createSliceHook } from '../store/slice-hook'

interface ChannelManagement {
  /** The identity group in the editor, as it was when it was opened. */
  currentIdentityGroup?: IdentityGroupItem
  userListInGroup: unknown[]
  editorModel: 'view' | 'edit'
  menuContext: Record<string, unknown>
  /** The group of sub-channels being edited. */
  currentEditGroupId: string | null
  /** The identity group being edited within a sub-channel. */
  currentEditSubChannelIdentityGroupId: string
  fansAttributeTypes: FansAttributeCondition[]
}

const initialState: ChannelManagement = {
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
    updateCurrentIdentityGroup(state, { payload }: PayloadAction<IdentityGroupItem>) {
      state.currentIdentityGroup = payload
    },
    /** @offered */
    updateUserListInGroup(state, { payload = [] }: PayloadAction<unknown[] | undefined>) {
      state.userListInGroup = payload
    },
    updateEditorModel(state, { payload }: PayloadAction<ChannelManagement['editorModel']>) {
      state.editorModel = payload
    },
    /** @offered */
    applyMenuContext(state, { payload }: PayloadAction<Record<string, unknown>>) {
      state.menuContext = payload
    },
    /** @offered */
    applyCurrentEditGroupId(state, { payload }: PayloadAction<string | null>) {
      state.currentEditGroupId = payload
    },
    /** @offered */
    applyCurrentEditSubChannelIdentityGroupId(state, { payload }: PayloadAction<string>) {
      state.currentEditSubChannelIdentityGroupId = payload
    },
    updateFansAttributeTypes(state, { payload }: PayloadAction<FansAttributeCondition[]>) {
      state.fansAttributeTypes = payload
    },
  },
})

export const useChannelManageStore = createSliceHook((state) => state.channelManage)

const { DIY_IDENTITY_GROUP_USER_TYPE_NORMAL, DIY_IDENTITY_GROUP_USER_TYPE_NEW_USER } =
  DIY_IDENTITY_GROUP_USER_TYPE

/** How the open identity group gets its members: by hand, or by what its fans are. */
export function useIdentityGroupCreateKind(): 'normal' | 'fans' {
  const createType = useChannelManageStore('currentIdentityGroup')?.createType
  const isNormal =
    createType === DIY_IDENTITY_GROUP_USER_TYPE_NORMAL ||
    createType === DIY_IDENTITY_GROUP_USER_TYPE_NEW_USER
  return isNormal ? 'normal' : 'fans'
}
