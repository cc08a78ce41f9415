import { isEqual } from 'es-toolkit'
import { getGroupID } from '../../im/ids'
import type { TimServices } from '../../im/tim-services'
import { startAppListening } from '../../store/app-store'
import { userLeft } from '../../store/per-user'
import { configSlice } from '../notify/channel-config'

/** The host hears of the groups first. */
const AFTER_HOST = 500

/**
 * The engine counts mentions of the user's identity groups by those that are known as it counts.
 * Where they come later, it counts again.
 */
export function recountMentions(timServices: TimServices): void {
  let known: Record<string, unknown> = {}
  startAppListening({
    actionCreator: userLeft,
    effect: () => {
      known = {}
    },
  })
  startAppListening({
    actionCreator: configSlice.actions.updateFirstChannelConfig,
    effect: async (_action, { cancelActiveListeners, delay, getState }) => {
      cancelActiveListeners()
      await delay(AFTER_HOST)
      const { firstChannelConfig } = getState().common.config
      const changed = Object.keys(firstChannelConfig).filter((id) => {
        const { identityList = [] } = firstChannelConfig[id] ?? {}
        const isSame = isEqual(known[id] ?? [], identityList)
        known[id] = identityList
        const topics = timServices.getGroupByFirstChannelId(id)?.topicListCache ?? {}
        return !isSame && Object.keys(topics).length > 0
      })
      timServices.getGroupTopicListAsync(changed.map(getGroupID))
    },
  })
}
