import { followUnread } from '../alerts/red-dot'
import type { ResizeConfig } from '../channels/notify/channel-config'
import { configSlice } from '../channels/notify/channel-config'
import { defaultLogger, getIsDebug } from '../log/page-log'
import { followTraySettings } from '../settings/pc-setting-effects'
import { myUserInfoSlice } from '../signin/my-user-info'
import { keepLastChanges } from '../store/last-changes'
import { pageHasStarted } from '../store/started-page'
import { untilAnswered } from '../timing/keep-trying'
import { followHintSounds } from '../voice/sound-hint'
import { http } from '../webapi/http'
import { patience } from '../webapi/patience'
import { answerIn } from '../webapi/replies'
import { createStore } from './create-store'
import { followHostEvents } from './host-events'

/** Makes the page's store, hands it to the bridge and learns from the host who is signed in. */
export function startPage() {
  const { store, keeper, whenStoreReady } = createStore()
  api.registerStoreForBridge({ store, whenStoreReady })
  followHostEvents()
  followUnread()
  followTraySettings()
  followHintSounds()
  keepLastChanges(keeper)

  const signInKnown = bridgeInfo
    .whenBridgeReady()
    .then(() => api.getLoginInfo())
    .then((record) =>
      store.dispatch(myUserInfoSlice.actions.updateLoginState({ ...record, isInit: true })),
    )
    // Whoever it was, he can sign in again.
    .catch((error) => defaultLogger.error('The host told no sign-in record', error))
  keeper.restore(signInKnown).then(pageHasStarted)

  loadResizeConfig()
  if (getIsDebug()) {
    import('./debug-services').then(({ publishServices }) => publishServices())
    import('./debug-views').then(({ publishViews }) => publishViews())
  }
  return store

  async function loadResizeConfig() {
    await signInKnown
    const url = '/wgapi/live/livetool/mhome/resizeConfig'
    const { MAIN_URL: baseURL } = hostChannel.environment.config
    const request = { baseURL, withPcAuth: false, options: patience }
    const ask = () => http.get<ResizeConfig>(url, request).then(answerIn, () => undefined)
    const reply = await untilAnswered(ask, () => true)
    // Pictures are shown in their full size without it.
    if (reply?.error === 0 && reply.data)
      store.dispatch(configSlice.actions.updateResizeConfig(reply.data))
  }
}
