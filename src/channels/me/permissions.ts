import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { mapValues, omit } from 'es-toolkit'
import { RoleGroupType } from '#common/identity-groups'
import {
  LV1_CHANNEL_PERMISSION_POINT_NAMES,
  LV2_CHANNEL_PERMISSION_POINT_NAMES,
} from '#common/permission-points'
import { mergeState } from '../../store/merge-state'

/** "notfound" is set where the server grants something that this client doesn't know. */
type Flags<Name extends string> = Record<Name, boolean> & { notfound?: boolean }

type FirstChannelFlag = keyof typeof LV1_CHANNEL_PERMISSION_POINT_NAMES
type SubChannelFlag = keyof typeof LV2_CHANNEL_PERMISSION_POINT_NAMES

interface Permissions {
  lv1ChannelPermissionData: Omit<Flags<FirstChannelFlag>, 'closeChannel'> & {
    closeChannel?: boolean
  }
  lv2ChannelPermissionData: Flags<SubChannelFlag>
  userIdentityList: unknown[]
  highestIdentityGroupId: string | number
  highestIdentityGroupType: number
}

const allFalse = <Table extends object>(points: Table) => mapValues(points, () => false)

const initialState: Permissions = {
  lv1ChannelPermissionData: allFalse(omit(LV1_CHANNEL_PERMISSION_POINT_NAMES, ['closeChannel'])),
  lv2ChannelPermissionData: allFalse(LV2_CHANNEL_PERMISSION_POINT_NAMES),
  userIdentityList: [],
  highestIdentityGroupId: '',
  highestIdentityGroupType: RoleGroupType.GROUP_TYPE_INVALID,
}

/** A reducer that brings a channel's flags up to date with the points that the server grants now. */
function grant(
  channel: 'lv1ChannelPermissionData' | 'lv2ChannelPermissionData',
  points: Record<string, string>,
) {
  const names = new Map(Object.entries(points).map(([name, point]) => [point, name]))
  return (state: Permissions, { payload }: PayloadAction<string[] | undefined>) => {
    const granted = Array.isArray(payload) ? payload : []
    const now = granted.map((point) => [names.get(point) ?? 'notfound', true])
    const flags = { ...initialState[channel], ...Object.fromEntries(now) }
    Object.assign(state, { [channel]: mergeState<object>(state[channel], flags, true) })
  }
}

/** What the user may do in the channel he visits. */
export const permissionSlice = createSlice({
  name: 'permissionSlice',
  initialState,
  reducers: {
    setLv1ChannelPermissionData: grant(
      'lv1ChannelPermissionData',
      LV1_CHANNEL_PERMISSION_POINT_NAMES,
    ),
    setLv2ChannelPermissionData: grant(
      'lv2ChannelPermissionData',
      LV2_CHANNEL_PERMISSION_POINT_NAMES,
    ),
    setUserIdentityList(state, { payload }: PayloadAction<unknown[]>) {
      state.userIdentityList = payload
    },
    setHighestIdentityGroup(
      state,
      { payload }: PayloadAction<{ groupId: string | number; groupType: number }>,
    ) {
      state.highestIdentityGroupId = payload.groupId
      state.highestIdentityGroupType = payload.groupType
    },
  },
})
