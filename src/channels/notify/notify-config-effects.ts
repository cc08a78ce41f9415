import { isAnyOf } from '@reduxjs/toolkit'
import { getSingleInstance } from '../../services/service-look-up'
import { selectLoginUserId } from '../../signin/my-user-info'
import { startAppListening } from '../../store/app-store'
import { CHANNEL_NOTIFY_STORE_CACHE_KEY } from '../../store/keys'
import { StorageService } from '../../store/storage-service'
import { selectSubChannelInfoById, subChannelSlice } from '../rooms/sub-channels'
import { configSlice } from './channel-config'

const { updateFirstChannelConfig, updateSecondChannelConfig } = configSlice.actions

/** Hands the notification settings on to the sub-channels' records, the host and the next start. */
export function followNotifyConfig() {
  startAppListening({
    actionCreator: updateSecondChannelConfig,
    effect: (_action, { dispatch, getState }) => {
      const state = getState()
      const records = Object.entries(state.common.config.secondChannelConfig)
        .map(([id, { notifyStatus }]) => ({ secondChannelId: Number(id), notifyStatus }))
        .filter(({ secondChannelId: id, notifyStatus }) => {
          const record = selectSubChannelInfoById(state, id)
          return !record || record.notifyStatus !== notifyStatus
        })
      if (records.length > 0) dispatch(subChannelSlice.actions.upsertManySubChannel(records))
    },
  })
  startAppListening({
    matcher: isAnyOf(updateFirstChannelConfig, updateSecondChannelConfig),
    effect: async (_action, { cancelActiveListeners, delay, getState }) => {
      cancelActiveListeners()
      const state = getState()
      const { firstChannelConfig, secondChannelConfig } = state.common.config
      // Several changes at once are handed on together; by then the user may have left.
      await delay(0)
      for (const [id, { identityList = [] }] of Object.entries(firstChannelConfig)) {
        api.updateUserIdentityIdList(Number(id), identityList.map(String))
      }
      const key = CHANNEL_NOTIFY_STORE_CACHE_KEY + (selectLoginUserId(state) || 0)
      await getSingleInstance(StorageService).setItem(key, [
        firstChannelConfig,
        secondChannelConfig,
      ])
    },
  })
}
