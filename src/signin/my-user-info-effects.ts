import { isAnyOf } from '@reduxjs/toolkit'
import { pickBy } from 'es-toolkit'
import { startAppListening } from '../store/app-store'
import { userLeft } from '../store/per-user'
import { isSameUser, myUserInfoSlice, selectLoginUser, selectLoginUserId } from './my-user-info'

const { logout, updateLoginState, updateTimUid, updateUserInfo } = myUserInfoSlice.actions

export function followSignIn() {
  startAppListening({
    matcher: isAnyOf(updateLoginState, logout),
    effect: (_action, { dispatch, getOriginalState, getState }) => {
      const before = selectLoginUserId(getOriginalState())
      const now = selectLoginUserId(getState())
      if (now && isSameUser(now, before)) return
      api.toggleTaskFlicker(false)
      api.setNotifyDot({ type: 0, count: 0 })
      if (before) dispatch(userLeft())
    },
  })
  // The IM client puts them into what it sends.
  startAppListening({
    matcher: isAnyOf(updateTimUid, updateUserInfo),
    effect: (_action, { getState }) => {
      const { timUid, avatar, nickname } = selectLoginUser(getState())
      globalThis.pcim?.updateLoginInfo(pickBy({ timUid, avatar, nickname }, Boolean))
    },
  })
}
