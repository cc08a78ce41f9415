import { isAnyOf } from '@reduxjs/toolkit'
import { getSingleInstance } from '../services/service-look-up'
import { selectLoginUserId } from '../signin/my-user-info'
import { startAppListening } from '../store/app-store'
import { CHANNEL_NOTIFY_STORE_CACHE_KEY } from '../store/keys'
import { StorageService } from '../store/storage-service'
import { configSlice } from './channel-config'
import { subChannelSlice } from './sub-channels'

const { updateFirstChannelConfig, updateSecondChannelConfig } = configSlice.actions

/** Hands the notification settings on to the sub-channels' records, the host and the next start. */
export function followNotifyConfig() {
  startAppListening({
    actionCreator: updateSecondChannelConfig,
    effect: (_action, { dispatch, getState }) => {
      const configs = Object.entries(getState().common.config.secondChannelConfig)
      const records = configs.map(([id, { notifyStatus }]) => ({
        secondChannelId: Number(id),
        notifyStatus,
      }))
      dispatch(subChannelSlice.actions.upsertManySubChannel(records))
    },
  })
  startAppListening({
    matcher: isAnyOf(updateFirstChannelConfig, updateSecondChannelConfig),
    effect: async (_action, { cancelActiveListeners, delay, getState }) => {
      cancelActiveListeners()
      // Several changes at once are handed on together.
      await delay(0)
      const { firstChannelConfig, secondChannelConfig } = getState().common.config
      for (const [id, { identityList = [] }] of Object.entries(firstChannelConfig)) {
        api.updateUserIdentityIdList(Number(id), identityList.map(String))
      }
      const key = CHANNEL_NOTIFY_STORE_CACHE_KEY + (selectLoginUserId(getState()) || 0)
      await getSingleInstance(StorageService).setItem(key, [
        firstChannelConfig,
        secondChannelConfig,
      ])
    },
  })
}
