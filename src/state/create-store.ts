/*
 * Builds the Redux store of the main window's page and restores its saved slices. The slice
 * reducers are combined into one tree, with the branches common, channel and user nested and the
 * rest at the top. Some slices are wrapped by persistSlice, some by perUser, and some go in as
 * plain reducers. createStore then hands the store over, sets up the effects and starts
 * redux-persist, in that order, and gives its caller a way to wait until restoring is over.
 */
import {
  combineReducers,
  configureStore,
  type Store,
  type ThunkDispatch,
  type UnknownAction,
} from '@reduxjs/toolkit'
import { FLUSH, PAUSE, PERSIST, PURGE, persistStore, REGISTER, REHYDRATE } from 'redux-persist'
import { logActions } from './action-log'
import { listenerMiddleware, setStore } from './app-store'
import { firstChannelsSlice } from './channel/first-channels'
import { groupSlice } from './channel/groups'
import { channelIdentitiesSlice, firstChannelIdentitiesSlice } from './channel/identities'
import { subChannelSlice } from './channel/sub-channels'
import { voiceChannelControlPanelSlice } from './channel/voice-connection'
import { appStyleSlice } from './common/app-style'
import { configSlice } from './common/channel-config'
import { forbidSlice } from './common/forbid'
import { commonIframeWrapperData } from './common/framed-page'
import { memberListStatusSlice } from './common/member-list'
import { soundMigrations, soundSlice } from './common/sound'
import { titleBarSlice } from './common/title-bar'
import { followTitleBar } from './common/title-bar-effects'
import { channelSlice } from './common/visited-channel'
import { channelManageSlice } from './features/channel-management'
import { discoverSlice } from './features/discover'
import { editorSlice } from './features/editor'
import { identitiesSlice } from './features/identities'
import { imagePreviewSlice } from './features/image-preview'
import { memberListSlice } from './features/member-list'
import { multiUserSlice } from './features/multi-user'
import { rememberVisits } from './features/multi-user-effects'
import { offsiteLinkSlice } from './features/offsite-links'
import { permissionSlice } from './features/permissions'
import { pipRightOperatesSlice } from './features/pip-right-operates'
import { robotSlice } from './features/robots'
import { toDoListSlice } from './features/to-do'
import { topMessageSlice } from './features/top-message'
import { userCardSlice } from './features/user-card'
import { userRightMenuSlice } from './features/user-right-menu'
import { userVolumeSlice } from './features/user-volumes'
import { voiceCornerMenuSlice } from './features/voice-corner-menu'
import { voiceContentSlice } from './features/voice-room'
import { perUser } from './per-user'
import { persistSlice } from './persist-slice'
import { myGroupSlice } from './user/my-groups'
import { myMessageHintSlice } from './user/my-message-hints'
import { mySubChannelMsgsSlice } from './user/my-sub-channel-messages'
import { myUserInfoSlice } from './user/my-user-info'
import { followSignIn } from './user/my-user-info-effects'
import { pcSettingSlice } from './user/pc-setting'
import { shareSlice } from './user/share'
import { topicSlice } from './user/topics'
import { updateSlice } from './user/update'

/**
 * The config slice goes in without a wrapper, so its content isn't separated by user here. The
 * listener from followSignIn makes up for that by dispatching empty channel configs when the user
 * changes or signs out.
 */
const common = combineReducers({
  channel: persistSlice(channelSlice),
  memberList: persistSlice(memberListStatusSlice),
  appStyle: persistSlice(appStyleSlice),
  titleBar: titleBarSlice.reducer,
  forbid: perUser(forbidSlice),
  config: configSlice.reducer,
  commonIframeWrapperData: perUser(commonIframeWrapperData),
  sound: persistSlice(soundSlice, { version: 4, migrations: soundMigrations }),
})

const channel = combineReducers({
  group: persistSlice(groupSlice),
  subChannel: persistSlice(subChannelSlice),
  firstChannels: persistSlice(firstChannelsSlice),
  channelIdentities: persistSlice(channelIdentitiesSlice),
  firstChannelIdentities: persistSlice(firstChannelIdentitiesSlice),
  voiceChannelControlPanel: perUser(voiceChannelControlPanelSlice),
})

/**
 * The uid under myUserInfo picks the current record in multiUser, so selectMyUserData depends on
 * both of these paths in the tree.
 */
const user = combineReducers({
  myUserInfo: myUserInfoSlice.reducer,
  myGroup: perUser(myGroupSlice),
  topic: perUser(topicSlice),
  mySubChannelMsgs: perUser(mySubChannelMsgsSlice),
  myMessageHint: perUser(myMessageHintSlice),
  share: perUser(shareSlice),
  pcSetting: persistSlice(pcSettingSlice),
  update: updateSlice.reducer,
})

/**
 * The keys are the paths that selectors read, such as state.multiUser and state.channelManage, so
 * renaming one means changing its readers. multiUser is persisted as a whole and not wrapped in
 * perUser, because its slice already keeps a separate record for each uid.
 */
const reducer = combineReducers({
  common,
  channel,
  user,
  topMessage: perUser(topMessageSlice),
  identityStore: perUser(identitiesSlice),
  userVolumes: perUser(userVolumeSlice),
  editorStore: perUser(editorSlice),
  imagePreviewStore: perUser(imagePreviewSlice),
  memberListStore: perUser(memberListSlice),
  userRightMenuStore: perUser(userRightMenuSlice),
  voiceContentStore: perUser(voiceContentSlice),
  voiceCornerMenuStore: perUser(voiceCornerMenuSlice),
  offsiteLink: offsiteLinkSlice.reducer,
  pipRightOperates: perUser(pipRightOperatesSlice),
  userCard: perUser(userCardSlice),
  robotData: perUser(robotSlice),
  permissionReducer: perUser(permissionSlice),
  toDoListReducer: perUser(toDoListSlice),
  channelManage: perUser(channelManageSlice),
  discover: perUser(discoverSlice),
  multiUser: persistSlice(multiUserSlice),
})

/** Those of the persistence layer carry functions. */
const UNSERIALIZABLE = [FLUSH, REHYDRATE, PAUSE, PERSIST, PURGE, REGISTER]

const configure = (): AppStore =>
  configureStore({
    reducer,
    // The listener middleware goes in front of the default ones, so that actions that add or
    // remove listeners, which carry functions, are handled before the serializability check can
    // complain about them. The actions of redux-persist do reach that check, hence the list of
    // ignored types.
    middleware: (getDefaultMiddleware) =>
      getDefaultMiddleware({ serializableCheck: { ignoredActions: UNSERIALIZABLE } }).prepend(
        listenerMiddleware.middleware,
      ),
  })

/**
 * Derived from the reducer and not from the store, so that configure can declare AppStore as its
 * result without the type depending on itself.
 */
export type RootState = ReturnType<typeof reducer>
export type AppDispatch = ThunkDispatch<RootState, undefined, UnknownAction>
export type AppStore = Store<RootState> & { dispatch: AppDispatch }

/** Called once, when the main window's page starts. */
export function createStore() {
  const store = configure()
  // Comes before the effects are set up, so that the store can already be reached when one of them
  // runs.
  setStore(store)
  followTitleBar()
  followSignIn()
  rememberVisits()
  logActions()

  // Started last: a listener hears just those actions that are dispatched after its registration,
  // and restoring dispatches actions of its own.
  const persistor = persistStore(store)
  const restored = new Promise<void>((resolve) => {
    // The persistor reports bootstrapped once each registered slice has been rehydrated. The check
    // runs on every change of the persistor and once directly, in case that state was reached
    // before the subscription. Resolving again later has no effect.
    const check = () => persistor.getState().bootstrapped && resolve()
    persistor.subscribe(check)
    check()
  })
  /** Runs the callback once the persisted slices are restored. */
  const whenStoreReady = (callback: () => void) => {
    // Goes through the promise even when restoring is long over, so the callback runs after the
    // current code and not within this call. Several callbacks run in the order in which they were
    // passed.
    restored.then(callback)
  }
  return { store, persistor, whenStoreReady }
}
