/*
 * Turns the permission points granted by the server into named flags for the visited channel, and
 * keeps the user's identities beside them. For both channel levels, toFlags starts from defaults
 * that are all false and sets the granted names to true. mergeState then combines the result with
 * the flags already held. Since the flags start from the defaults and not from the current state,
 * a permission that is no longer granted arrives as false.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { mapValues } from 'es-toolkit'
import { RoleGroupType } from '../../constants/identity-groups'
import {
  LV1_CHANNEL_PERMISSION_POINT_NAMES,
  LV2_CHANNEL_PERMISSION_POINT_NAMES,
} from '../../constants/permissions'
import { mergeState } from '../merge-state'

/** "notfound" is set where the server grants something that this client doesn't know. */
type Flags<Name extends string> = Record<Name, boolean> & { notfound?: boolean }

type FirstChannelFlag = keyof typeof LV1_CHANNEL_PERMISSION_POINT_NAMES
type SubChannelFlag = keyof typeof LV2_CHANNEL_PERMISSION_POINT_NAMES

interface Permissions {
  /**
   * closeChannel is optional, unlike the other flags: it is absent until it is granted.
   */
  lv1ChannelPermissionData: Omit<Flags<FirstChannelFlag>, 'closeChannel'> & {
    closeChannel?: boolean
  }
  lv2ChannelPermissionData: Flags<SubChannelFlag>
  userIdentityList: unknown[]
  highestIdentityGroupId: string | number
  highestIdentityGroupType: number
}

const allFalse = <Table extends object>(points: Table) => mapValues(points, () => false)

/**
 * Takes closeChannel out of the table from which the defaults are made. The full table still
 * serves for the lookup, so a granted closeChannel is recognized.
 */
const { closeChannel: _onlyWhileGranted, ...firstChannelPoints } =
  LV1_CHANNEL_PERMISSION_POINT_NAMES

const initialState: Permissions = {
  lv1ChannelPermissionData: allFalse(firstChannelPoints),
  lv2ChannelPermissionData: allFalse(LV2_CHANNEL_PERMISSION_POINT_NAMES),
  userIdentityList: [],
  highestIdentityGroupId: '',
  highestIdentityGroupType: RoleGroupType.GROUP_TYPE_INVALID,
}

/** Turns the server's points into flags, over the defaults. */
function toFlags<Defaults extends object>(
  defaults: Defaults,
  table: Record<string, string>,
  points: string[] | undefined,
): Defaults {
  // The table leads from name to point, and the lookup needs the opposite direction.
  const names = new Map(Object.entries(table).map(([name, point]) => [point, name]))
  // Anything but an array counts as no points, which leaves the defaults. An unknown point gives
  // undefined here.
  const granted = (Array.isArray(points) ? points : []).map((point) => names.get(point))
  // With a table {a: 'X'} and the points X and Y, the result has a and notfound set to true.
  // Several unknown points share that one flag.
  return { ...defaults, ...Object.fromEntries(granted.map((name) => [name ?? 'notfound', true])) }
}

/** What the user may do in the channel he visits. */
export const permissionSlice = createSlice({
  name: 'permissionSlice',
  initialState,
  reducers: {
    setLv1ChannelPermissionData(state, { payload }: PayloadAction<string[] | undefined>) {
      const flags = toFlags(
        initialState.lv1ChannelPermissionData,
        LV1_CHANNEL_PERMISSION_POINT_NAMES,
        payload,
      )
      state.lv1ChannelPermissionData = mergeState(state.lv1ChannelPermissionData, flags, true)
    },
    setLv2ChannelPermissionData(state, { payload }: PayloadAction<string[] | undefined>) {
      const flags = toFlags(
        initialState.lv2ChannelPermissionData,
        LV2_CHANNEL_PERMISSION_POINT_NAMES,
        payload,
      )
      state.lv2ChannelPermissionData = mergeState(state.lv2ChannelPermissionData, flags, true)
    },
    setUserIdentityList(state, { payload }: PayloadAction<unknown[]>) {
      state.userIdentityList = payload
    },
    // Id and type travel in one action, so no reader sees the id of one group with the type of
    // another.
    setHighestIdentityGroup(
      state,
      { payload }: PayloadAction<{ groupId: string | number; groupType: number }>,
    ) {
      state.highestIdentityGroupId = payload.groupId
      state.highestIdentityGroupType = payload.groupType
    },
  },
})
