import { createEntityAdapter, createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { shallowEqual } from 'react-redux'
import type { RoleGroupType } from '#common/identity-groups'
import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'

export interface ChannelIdentity {
  identityGroupId: string | number
  identityGroupName?: string
  color?: string
  identityGroupType?: RoleGroupType
  tagName?: string
  showTagName?: number
}

const identities = createEntityAdapter({
  selectId: ({ identityGroupId }: ChannelIdentity) => String(identityGroupId),
})

/** Beyond this many the collection holds mostly groups of channels visited long ago. */
const LARGEST_COLLECTION = 1000

const createIdentitySlice = <Name extends string>(name: Name) =>
  createSlice({
    name,
    initialState: identities.getInitialState({ loading: false }),
    reducers: {
      resetAll: identities.setAll,
      toggleLoading(state, { payload }: PayloadAction<boolean>) {
        state.loading = payload
      },
      upsertManyChannelIdentity(state, { payload }: PayloadAction<ChannelIdentity[]>) {
        if (state.ids.length > LARGEST_COLLECTION) identities.setAll(state, payload)
        else identities.upsertMany(state, payload)
      },
    },
  })

/** Identity groups of the visited sub-channel, and of the visited first-level channel. */
export const channelIdentitiesSlice = createIdentitySlice('channelIdentities')
export const firstChannelIdentitiesSlice = createIdentitySlice('firstChannelIdentities')

export const { upsertManyChannelIdentity } = channelIdentitiesSlice.actions
export const {
  upsertManyChannelIdentity: upsertManyFirstChannelIdentity,
  toggleLoading: toggleFirstChannelIdentityLoading,
} = firstChannelIdentitiesSlice.actions

export const useChannelIdentityEntities = () =>
  useAppSelector((state) => state.channel.channelIdentities.entities)
export const selectFirstChannelIdentityEntities = (state: RootState) =>
  state.channel.firstChannelIdentities.entities

/** @offered */
export const useFirstChannelIdentityEntities = () =>
  useAppSelector(selectFirstChannelIdentityEntities, shallowEqual)
/** @offered */
export const useFirstChannelIdentityLoading = () =>
  useAppSelector((state) => state.channel.firstChannelIdentities.loading)
