/*
 * Registers the effects of signing in and out, and passes the user's changed details on to the IM
 * client.
 */
import { isAnyOf } from '@reduxjs/toolkit'
import { pickBy } from 'es-toolkit'
import { startAppListening } from '../app-store'
import { configSlice } from '../common/channel-config'
import { isSameUser, myUserInfoSlice, selectLoginUser, selectLoginUserId } from './my-user-info'

const { updateLoginState, updateTimUid, updateUserInfo } = myUserInfoSlice.actions

export function followSignIn() {
  startAppListening({
    actionCreator: updateLoginState,
    effect: ({ payload }, { dispatch, getOriginalState }) => {
      // The uid is compared with the state before this action, since the reducer has already run.
      // A new token for the same user keeps the configs.
      if (payload.token && isSameUser(payload.uid, selectLoginUserId(getOriginalState()))) return
      // No token means signed out, so flicker and badge are cleared first.
      if (!payload.token) {
        api.toggleTaskFlicker(false)
        api.setNotifyDot({ type: 0, count: 0 })
      }
      // The next user must not be notified through the groups of this one.
      dispatch(
        configSlice.actions.updateSingleConfig({ firstChannelConfig: {}, secondChannelConfig: {} }),
      )
    },
  })
  // The IM client puts them into what it sends.
  startAppListening({
    matcher: isAnyOf(updateTimUid, updateUserInfo),
    effect: (_action, { getState }) => {
      const { timUid, avatar, nickname } = selectLoginUser(getState())
      // Empty values are left out, and without a client nothing happens.
      globalThis.pcim?.updateLoginInfo(pickBy({ timUid, avatar, nickname }, Boolean))
    },
  })
}
