import { uniqBy } from 'es-toolkit'
import { shallowEqual } from 'react-redux'
import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'
import { firstChannelsOfUser, type Id, newUser, type UserData } from './multi-user'

/** The signed-in user's record. */
export const selectMyUserData = (state: RootState): UserData | undefined =>
  state.multiUser.entities[String(state.user.myUserInfo.uid)]

export const useMyUserData = () => useAppSelector(selectMyUserData)

const unknownUser = newUser('')

/** One field of it, which has its default while there is none. */
const read = <Field extends keyof UserData>(state: RootState, field: Field): UserData[Field] =>
  selectMyUserData(state)?.[field] ?? unknownUser[field]

const { selectAll, selectById } = firstChannelsOfUser.getSelectors((state: RootState) =>
  read(state, 'userFirstChannels'),
)

export const selectAllForMyFirstChannel = selectAll

export const selectByIdForMyFirstChannel = (state: RootState, id: Id) =>
  selectById(state, Number(id))

export const useMyFirstChannelInfoByID = (id: Id) =>
  useAppSelector((state) => selectByIdForMyFirstChannel(state, id))

/** Whether the platform lets him write nowhere. */
export function selectIsMuted(state: RootState, firstChannelId: Id): boolean {
  const muteInfo = selectByIdForMyFirstChannel(state, firstChannelId)?.muteInfo
  const { muteReason, timeType } = (muteInfo ?? {}) as { muteReason?: string; timeType?: number }
  return Boolean(muteReason) || Number(timeType) > 0
}

export const selectMyLastestVisibleChannel = (state: RootState, firstChannelId: Id) =>
  read(state, 'lastestChannelBrowerHistory')[firstChannelId]

export const selectMyDefaultSubChannel = (state: RootState, firstChannelId: Id) =>
  read(state, 'defaultSubChannels')[firstChannelId]

export const useMyReactionEmotionList = () =>
  useAppSelector((state) => read(state, 'reactionEmotionList'), shallowEqual)

/** @offered */
export const usePostSubChannelTimeStamp = () =>
  useAppSelector((state) => read(state, 'postSubChannelTimeStamp'))

/** In the side bar's order. */
export const selectJoinedFirstChannelIds = (state: RootState) =>
  uniqBy(read(state, 'firstChannelIDs'), Number)

export const useJoinedFirstChannelIds = () =>
  useAppSelector(selectJoinedFirstChannelIds, shallowEqual)

export const useOtherJoinedFirstChannelId = (fid: Id) =>
  useAppSelector((state) => read(state, 'firstChannelIDs').find((id) => Number(id) !== Number(fid)))

export function useMyChannelStaticConfig(): UserData['staticConfig']
export function useMyChannelStaticConfig<Value>(key: string, fallback: Value): Value
export function useMyChannelStaticConfig(key?: string, fallback?: unknown) {
  return useAppSelector((state) => {
    const config = read(state, 'staticConfig')
    return key === undefined ? config : (config[key] ?? fallback)
  })
}

/**
 * By id: true for the sub-channels that the user opened lately.
 * @offered
 */
export function useRecentBrowsedSubChannels(): Record<number, true> {
  return useAppSelector((state) => {
    const now = Date.now() / 1000
    const history = Object.values(read(state, 'secondChannelBrowerHistory').entities)
    const recent = history.filter(({ expiredAt }) => expiredAt > now)
    return Object.fromEntries(recent.map(({ secondChannelID }) => [secondChannelID, true]))
  }, shallowEqual)
}
