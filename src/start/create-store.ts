import {
  combineReducers,
  configureStore,
  type Store,
  type ThunkDispatch,
  type UnknownAction,
} from '@reduxjs/toolkit'
import { pipRightOperatesSlice } from '../activities/pip-right-operates'
import { firstChannelsSlice } from '../channels/first-channels'
import {
  channelIdentitiesSlice,
  firstChannelIdentitiesSlice,
} from '../channels/identity-groups/channel-identities'
import { identitiesSlice } from '../channels/identity-groups/identities'
import { forbidSlice } from '../channels/me/forbid'
import { multiUserSlice } from '../channels/me/multi-user'
import { rememberVisits } from '../channels/me/multi-user-effects'
import { permissionSlice } from '../channels/me/permissions'
import { followMemberListDefault } from '../channels/member-list-effects'
import { memberListStatusSlice } from '../channels/member-list-status'
import { configSlice } from '../channels/notify/channel-config'
import { followNotifyConfig } from '../channels/notify/notify-config-effects'
import { groupSlice } from '../channels/rooms/groups'
import { myMessageHintSlice } from '../channels/rooms/my-message-hints'
import { mySubChannelMsgsSlice } from '../channels/rooms/my-sub-channel-messages'
import { subChannelSlice } from '../channels/rooms/sub-channels'
import { channelSlice } from '../channels/visit/visited-channel'
import { editorSlice } from '../chat/editor-state'
import { topMessageSlice } from '../chat/pins/top-message'
import { robotSlice } from '../chat/robots/robots'
import { discoverSlice } from '../discovery/discover'
import { myGroupSlice } from '../im/my-groups'
import { topicSlice } from '../im/topics'
import { appStyleSlice } from '../layouts/app-style'
import { channelManageSlice } from '../management/channel-management'
import { memberListSlice } from '../members/member-list'
import { userCardSlice } from '../members/user-card'
import { userRightMenuSlice } from '../members/user-right-menu'
import { imagePreviewSlice } from '../messages/image-preview'
import { offsiteLinkSlice } from '../messages/offsite-links'
import { pcSettingSlice } from '../settings/pc-setting'
import { updateSlice } from '../settings/update'
import { subChannelOrderSlice } from '../side-bar/ordering/sub-channel-order'
import { shareSlice } from '../side-bar/share'
import { myUserInfoSlice, selectLoginUserId } from '../signin/my-user-info'
import { followSignIn } from '../signin/my-user-info-effects'
import { listenerMiddleware, setStore } from '../store/app-store'
import { PageDatabase } from '../store/page-database'
import { perUser } from '../store/per-user'
import { restorable } from '../store/restored'
import { type KeptSlice, SliceKeeper } from '../store/slice-keeper'
import { soundMigrations, soundSlice } from '../voice/sound'
import { userVolumeSlice } from '../voice/user-volumes'
import { voiceChannelControlPanelSlice } from '../voice/voice-connection'
import { voiceCornerMenuSlice } from '../voice/voice-corner-menu'
import { voiceContentSlice } from '../voice/voice-room'
import { commonIframeWrapperData } from '../window/framed-page'
import { titleBarSlice } from '../window/title-bar'
import { followTitleBar } from '../window/title-bar-effects'
import { logActions } from './action-log'

const common = combineReducers({
  channel: channelSlice.reducer,
  memberList: perUser(memberListStatusSlice),
  appStyle: appStyleSlice.reducer,
  titleBar: titleBarSlice.reducer,
  forbid: perUser(forbidSlice),
  config: configSlice.reducer,
  commonIframeWrapperData: perUser(commonIframeWrapperData),
  sound: soundSlice.reducer,
})

const channel = combineReducers({
  group: perUser(groupSlice),
  subChannel: perUser(subChannelSlice),
  firstChannels: perUser(firstChannelsSlice),
  channelIdentities: perUser(channelIdentitiesSlice),
  firstChannelIdentities: perUser(firstChannelIdentitiesSlice),
  voiceChannelControlPanel: perUser(voiceChannelControlPanelSlice),
})

const user = combineReducers({
  myUserInfo: myUserInfoSlice.reducer,
  myGroup: perUser(myGroupSlice),
  topic: perUser(topicSlice),
  mySubChannelMsgs: perUser(mySubChannelMsgsSlice),
  myMessageHint: perUser(myMessageHintSlice),
  share: perUser(shareSlice),
  pcSetting: pcSettingSlice.reducer,
  update: updateSlice.reducer,
})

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
  channelManage: perUser(channelManageSlice),
  discover: perUser(discoverSlice),
  subChannelOrder: perUser(subChannelOrderSlice),
  multiUser: multiUserSlice.reducer,
})

/** What outlives the page. */
const KEPT_SLICES: KeptSlice[] = [
  { path: ['common', 'channel'] },
  { path: ['common', 'memberList'] },
  { path: ['common', 'appStyle'] },
  { path: ['common', 'sound'], version: 4, migrations: soundMigrations },
  { path: ['channel', 'group'] },
  { path: ['channel', 'subChannel'] },
  { path: ['channel', 'firstChannels'] },
  { path: ['channel', 'channelIdentities'] },
  { path: ['channel', 'firstChannelIdentities'] },
  { path: ['user', 'pcSetting'] },
  { path: ['multiUser'] },
]

const configure = (): AppStore =>
  configureStore({
    reducer: restorable(reducer),
    middleware: (getDefaultMiddleware) =>
      getDefaultMiddleware().prepend(listenerMiddleware.middleware),
  })

export type RootState = ReturnType<typeof reducer>
export type AppDispatch = ThunkDispatch<RootState, undefined, UnknownAction>
export type AppStore = Store<RootState> & { dispatch: AppDispatch }

/** Called once, when the main window's page starts. */
export function createStore() {
  const store = configure()
  setStore(store)
  followTitleBar()
  followSignIn()
  rememberVisits()
  followNotifyConfig()
  followMemberListDefault()
  logActions()

  const place = { name: 'zv-channel-store', version: 2, store: 'store-storage' }
  const getUid = () => String(selectLoginUserId(store.getState()))
  const keeper = new SliceKeeper(store, KEPT_SLICES, new PageDatabase(place), getUid)
  /** Runs the callback once the store has what was kept. */
  const whenStoreReady = (callback: () => void) => {
    keeper.restored.then(callback)
  }
  return { store, keeper, whenStoreReady }
}
