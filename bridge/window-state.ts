/*
 * Translates what the host reports about the main window into actions on the page's store. Single
 * changes go through a fixed table, while a full state is turned into a list covering every flag.
 * Both take the same way out, which dispatches only through the store's ready callback.
 */
import { MAIN_WINDOW_EVENT, type MainWindowChange, type MainWindowState } from '#common/ipc/window'
import { storeActions } from '#common/store-actions'
import { URL_SOURCE } from '#common/url-source'
import { listen } from './host-link'
import { storeLink } from './store-link'

const {
  setIsMaximized,
  setIsMinimize,
  setAppVisible,
  setWindowActive,
  setWindowFocused,
  toggleTop,
  onlyUpdateFromSource,
} = storeActions

type StoreAction = Parameters<typeof storeLink.dispatch>[0]

/**
 * Active and focused are separate: losing focus leaves the window active, while minimising or
 * hiding ends that. Focus also clears the minimised flag.
 */
const ACTIONS: Record<MainWindowChange, StoreAction[]> = {
  [MAIN_WINDOW_EVENT.MAXIMISED]: [setIsMaximized(true), setWindowActive(true)],
  [MAIN_WINDOW_EVENT.UNMAXIMISED]: [setIsMaximized(false), setWindowActive(true)],
  [MAIN_WINDOW_EVENT.MINIMISED]: [setIsMinimize(true), setWindowActive(false)],
  [MAIN_WINDOW_EVENT.FOCUSED]: [
    setIsMinimize(false),
    setWindowActive(true),
    setWindowFocused(true),
  ],
  [MAIN_WINDOW_EVENT.BLURRED]: [setWindowFocused(false)],
  [MAIN_WINDOW_EVENT.HIDDEN]: [setAppVisible(false), setWindowActive(false)],
  [MAIN_WINDOW_EVENT.SHOWN]: [setAppVisible(true), setWindowActive(true)],
  [MAIN_WINDOW_EVENT.RESTORED_BY_USER]: [onlyUpdateFromSource(URL_SOURCE.任务栏最小化图标)],
}

/**
 * Active is derived, as the state has no such field: a visible but minimised window gives false.
 */
const toActions = (state: MainWindowState): StoreAction[] => [
  setIsMaximized(state.isMaximised),
  setIsMinimize(state.isMinimised),
  setAppVisible(state.isVisible),
  setWindowActive(state.isVisible && !state.isMinimised),
  setWindowFocused(state.isFocused),
  // The page of a new window isn't to undo what its user has just chosen.
  ...(state.isOnTop ? [toggleTop(true)] : []),
]

/** Keeps the page's store in step with the main window. */
export function followWindowState() {
  // A list goes out within one callback and in its order.
  const dispatch = (actions: StoreAction[]) =>
    storeLink.whenStoreReady(() => {
      for (const action of actions) storeLink.dispatch(action)
    })
  for (const change of Object.keys(ACTIONS) as MainWindowChange[]) {
    listen(change, () => dispatch(ACTIONS[change]))
  }
  // Unlike the table's entries, these actions are built anew from each reported state.
  listen(MAIN_WINDOW_EVENT.STATE, (state) => dispatch(toActions(state)))
}
