import { isEmptyObject, pickBy } from 'es-toolkit'
import { useEffect } from 'react'
import { channelSlice, type UserProp } from '../channels/visit/visited-channel'
import { isSameUser, selectLoginUser, UserSliceAction } from '../signin/my-user-info'
import { getStore, startAppListening } from '../store/app-store'
import { voiceChannelControlPanelSlice } from '../voice/voice-connection'
import { voiceContentSlice } from '../voice/voice-room'

/** What is empty says nothing about a member. */
const known = <Fields extends object>(fields: Fields) => pickBy(fields, Boolean)

/** The user himself and the members of voice rooms are shown as the newest record of them says. */
function updateUserInfoByUid(members: UserProp[]) {
  const { dispatch, getState } = getStore()
  const me = selectLoginUser(getState())
  const mine = members.find(({ uid }) => isSameUser(uid, me.uid))
  const own = known({ avatar: mine?.avatar, nickname: mine?.nick })
  if (!isEmptyObject(own)) dispatch(UserSliceAction.updateUserInfo(own))

  const sid = getState().common.channel.secondChannelId
  const changed = members.map(({ uid, avatar, nick: nickname, channelNickname }) => ({
    id: Number(uid),
    names: known({ nickname, channelNickname }),
    avatar,
  }))
  dispatch(
    voiceChannelControlPanelSlice.actions.updateManyConnectUserInfo({
      sid,
      updates: changed.map(({ id, names, avatar }) => ({
        id,
        changes: { ...names, ...known({ headUrl: avatar }) },
      })),
    }),
  )
  dispatch(
    voiceContentSlice.actions.safeUpdateManyUserInfo({
      changes: Object.fromEntries(
        changed.map(({ id, names, avatar }) => [id, { ...names, ...known({ avatar }) }]),
      ),
    }),
  )
}

export function useUserInfoSyncFromCache() {
  useEffect(
    () =>
      startAppListening({
        actionCreator: channelSlice.actions.updateUserProp,
        effect({ payload }, { getState }) {
          const { cacheUserProp } = getState().common.channel
          const members = [payload ?? []]
            .flat()
            .map(({ hashUid }) => cacheUserProp[hashUid])
            .filter((member) => member?.uid !== undefined)
          if (members.length > 0) updateUserInfoByUid(members as UserProp[])
        },
      }),
    [],
  )
}
