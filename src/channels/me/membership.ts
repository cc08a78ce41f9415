import { shallowEqual } from 'react-redux'
import { selectLoginUser } from '../../signin/my-user-info'
import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'
import { selectCurrentFirstChannel } from '../first-channels'
import type { UserProp } from '../visit/visited-channel'
import { selectByIdForMyFirstChannel } from './my-user-data'

type Id = number | string

const selectMyRecord = (state: RootState, firstChannelId?: Id) =>
  selectByIdForMyFirstChannel(state, firstChannelId ?? state.common.channel.firstChannelId)

/** Undefined until the server has said whether the user is a member of the open channel. */
const selectInside = (state: RootState) => selectMyRecord(state)?.inside

/** Avatars that were seen once. A record that comes without one hides none of them. */
const avatarCache = new Map<string, string>()

export function toShowInfo(member: UserProp | undefined) {
  if (!member) return { showName: '', showAvatar: '' }
  if (member.avatar) avatarCache.set(member.hashUid, member.avatar)
  return {
    showName: member.channelNickname || member.nick || '',
    showAvatar: avatarCache.get(member.hashUid) ?? '',
  }
}

export const useGetMemberInfo = (hashUid: string): UserProp | undefined =>
  useAppSelector(({ common }) => common.channel.cacheUserProp[hashUid])

export const useGetMemberShowInfo = (hashUid: string) => toShowInfo(useGetMemberInfo(hashUid))

/** @offered */
export const useGetMemberShowName = (hashUid: string) =>
  toShowInfo(useGetMemberInfo(hashUid)).showName

export const useCheckIsLv1Owner = () =>
  useAppSelector((state) => {
    const { uid } = selectLoginUser(state)
    return Boolean(uid) && Number(selectCurrentFirstChannel(state)?.ownerUid) === Number(uid)
  })

/** @offered */
export const useCheckIsLv2Owner = () =>
  useAppSelector((state) => Boolean(selectLoginUser(state).userSubChannelInfo.isOwner))

/** In the open channel without an id. */
export function isVisitorOf(state: RootState, firstChannelId?: Id): boolean {
  const { inside, ready } = selectMyRecord(state, firstChannelId) ?? {}
  // A server that leaves out what is 0 has said so too.
  return !inside && (inside !== undefined || ready === true)
}

export const useCheckIsLv1Visitor = () => useAppSelector((state) => isVisitorOf(state))

export const useCheckIsLv1Inside = () => useAppSelector((state) => Boolean(selectInside(state)))

/** The user's name in a channel; in the open one without an id. */
export const useChannelNickName = (firstChannelId?: Id) =>
  useAppSelector((state) => selectMyRecord(state, firstChannelId)?.channelNickname ?? '')

export const useCurrentUser = () =>
  useAppSelector((state) => {
    const { uName, uid, timUid = '', nickname } = selectLoginUser(state)
    const channelNickname = selectMyRecord(state)?.channelNickname ?? ''
    return { uName, uid, timUid, nickname, channelNickname }
  }, shallowEqual)
