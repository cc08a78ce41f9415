import { isChannelId, toSafeChannelId } from '#common/channel-ids'
import { URL_SOURCE } from '#common/url-source'
import { getBrowerHistoryFromStorage } from '../channels/visit/browse-storage'
import { channelSlice } from '../channels/visit/visited-channel'
import { closeAllModalConfirms } from '../components/ConfirmDialog/modal-confirm'
import { defaultLogger } from '../log/page-log'
import { getSingleInstance } from '../services/service-look-up'
import { LoginService } from '../signin/login-service'
import type { RouteSteps } from './route-load'

type Guard = NonNullable<RouteSteps['routeGurad']>

const DISCOVERY = '/channel/discover'

const toSource = (source?: string) => (source ? Number(source) : undefined)

/** Leads a returning user to the sub-channel he was in last. */
export const homeRouteGurad: Guard = async (_params, { store, query }) => {
  store.dispatch(channelSlice.actions.clearVisiteChannelInfo())
  const { uid } = await api.getLoginInfo()
  const visit = uid ? getBrowerHistoryFromStorage(uid) : undefined
  defaultLogger.info('homeRouteGurad', uid, query)
  if (!isChannelId(visit?.fid) || !isChannelId(visit?.sid)) return true
  const source = query.source || URL_SOURCE.PC客户端顶部标题栏
  return `/channel/${visit.fid}/${visit.sid}?source=${source}`
}

export const discoverRouteGurad: Guard = (_params, { store }) => {
  store.dispatch(channelSlice.actions.clearVisiteChannelInfo())
  return true
}

const isSignedIn = () => getSingleInstance(LoginService).check()

export const firstChannelRouteGuard: Guard = async (
  { firstChannelId },
  { store, query, singal },
) => {
  if (!isChannelId(firstChannelId) || !(await isSignedIn())) return DISCOVERY
  if (!singal.aborted) {
    store.dispatch(
      channelSlice.actions.willEnterChannel({
        firstChannelId: toSafeChannelId(firstChannelId),
        fromSource: toSource(query.source),
      }),
    )
  }
  return true
}

export const channelEnterPreCheck: Guard = async (params, { store, query }) => {
  if (!isChannelId(params.firstChannelId) || !isChannelId(params.secondChannelId)) return DISCOVERY
  store.dispatch(
    channelSlice.actions.willEnterChannel({
      firstChannelId: toSafeChannelId(params.firstChannelId),
      secondChannelId: toSafeChannelId(params.secondChannelId),
      fromSource: toSource(query.source),
    }),
  )
  closeAllModalConfirms()
  return (await isSignedIn()) || DISCOVERY
}
