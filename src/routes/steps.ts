import { RouteService } from '../channels/route-service'
import { toSafeChannelId } from '../constants/channel-ids'
import { getSingleInstance } from '../services/service-look-up'
import { actions } from '../state/common/actions'
import { multiUserSlice } from '../state/features/multi-user'
import { selectLoginUserId } from '../state/user/my-user-info'
import type { RouteSteps } from './route-load'

type Step = NonNullable<RouteSteps['beforeRouteEnter']>

export const firstChannelBeforeEnter: Step = ({ firstChannelId }) =>
  getSingleInstance(RouteService).jumpDefaultChannel(toSafeChannelId(firstChannelId))

export const channelPreload: Step = (params, { store, singal }) => {
  const firstChannelID = toSafeChannelId(params.firstChannelId)
  const secondChannelID = toSafeChannelId(params.secondChannelId)
  const uid = selectLoginUserId(store.getState())
  store.dispatch(
    multiUserSlice.actions.updateLastestChannelBrowerHistory({
      uid,
      firstChannelID,
      secondChannelID,
    }),
  )
  return getSingleInstance(RouteService).channelPreloadWhenEnter(
    firstChannelID,
    secondChannelID,
    () => {},
    singal,
  )
}

export const hasEnterChannel: Step = (params, { store }) =>
  store.dispatch(
    actions.hasEnterChannel({
      firstChannelId: toSafeChannelId(params.firstChannelId),
      secondChannelId: toSafeChannelId(params.secondChannelId),
    }),
  )
