import { startAppListening } from '../app-store'
import { configSlice } from '../common/channel-config'
import { myUserInfoSlice } from './my-user-info'

const { updateLoginState } = myUserInfoSlice.actions

export function followSignIn() {
  startAppListening({
    actionCreator: updateLoginState,
    effect: ({ payload }, { dispatch }) => {
      if (payload.token) return
      api.toggleTaskFlicker(false)
      api.setNotifyDot({ type: 0, count: 0 })
      // The next user must not be notified through the groups of this one.
      dispatch(
        configSlice.actions.updateSingleConfig({ firstChannelConfig: {}, secondChannelConfig: {} }),
      )
    },
  })
}
