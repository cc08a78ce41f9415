import { shallowEqual } from 'react-redux'
import type { RootState } from '../start/create-store'
import { useAppSelector } from '../store/app-hooks'
import {
  type FirstChannelInfo,
  selectCurrentFirstChannel,
  selectFirstChannelById,
} from './first-channels'
import {
  type SubChannelGroup,
  selectGroupListOfFirstChannel,
  selectGroupsOfFirstChannel,
} from './rooms/groups'
import { type SecondChannelInfo, selectSubChannelInfoById } from './rooms/sub-channels'

const noRecord = {}

const selectFirstChannelId = ({ common }: RootState) => common.channel.firstChannelId

export const useFirstChannelInfoByID = (fid: number): Partial<FirstChannelInfo> =>
  useAppSelector((state) => selectFirstChannelById(state, fid) ?? noRecord)

export const useCurrentFirstChannelInfo = (): Partial<FirstChannelInfo> =>
  useAppSelector(selectCurrentFirstChannel) ?? noRecord

export const useCurrentChannelKey = () => useCurrentFirstChannelInfo().channelKey

export const useCurrentSubChannelInfo = (): Partial<SecondChannelInfo> =>
  useAppSelector(
    (state) => selectSubChannelInfoById(state, state.common.channel.secondChannelId) ?? noRecord,
  )

/**
 * The visited channel's groups of sub-channels, by group id.
 * @offered
 */
export const useCurrentGroupMap = () =>
  useAppSelector(
    (state) => selectGroupsOfFirstChannel(state, selectFirstChannelId(state)),
    shallowEqual,
  )

/** The visited channel's groups of sub-channels in display order. */
export function useCurrentGroupList() {
  const groupList = useAppSelector(
    (state) => selectGroupListOfFirstChannel(state, selectFirstChannelId(state)),
    shallowEqual,
  )
  const getLv2Group = (groupId: number | string): SubChannelGroup | undefined =>
    groupList.find(({ id }) => Number(id) === Number(groupId))
  return { groupList, getLv2Group }
}
