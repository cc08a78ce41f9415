import { createStore, useStore } from 'zustand'
import { useShallow } from 'zustand/react/shallow'

type Params = Record<string, unknown>

interface WindowState {
  /** The window is shown. */
  isOpenedOrInFrontend: boolean
  isClosed: boolean
}

interface SubWindowStore extends WindowState {
  /** What the app was opened with: from the window's creation, replaced by each show. */
  initialParams: Params
  isInitial: boolean
  /** The app may be shown. */
  isVisible: boolean
  init(params?: Params): void
  unInit(): void
  setInitialParams(params: Params): void
  setIsVisible(isVisible: boolean): void
  setIsOpenedOrInFrontend(isOpenedOrInFrontend: boolean): void
  setIsClosed(isClosed: boolean): void
  setWindowState(state: Partial<WindowState>): void
}

export const subWindowStore = createStore<SubWindowStore>()((set) => ({
  isOpenedOrInFrontend: false,
  isClosed: true,
  initialParams: {},
  isInitial: false,
  isVisible: false,
  init: (params = bridgeInfo.getInitialParams().initialParams ?? {}) =>
    set({ initialParams: params, isInitial: true, isVisible: true }),
  unInit: () => set({ initialParams: {}, isInitial: false }),
  setInitialParams: (initialParams) => set({ initialParams }),
  setIsVisible: (isVisible) => set({ isVisible }),
  setIsOpenedOrInFrontend: (isOpenedOrInFrontend) => set({ isOpenedOrInFrontend }),
  setIsClosed: (isClosed) => set({ isClosed }),
  setWindowState: (state) => set(state),
}))

export const useSubWindowInitialParams = () =>
  useStore(subWindowStore, ({ initialParams }) => initialParams)

/** For apps that stay mounted while their window is hidden. */
export const useSubWindowState = (): WindowState =>
  useStore(
    subWindowStore,
    useShallow(({ isClosed, isOpenedOrInFrontend }) => ({ isClosed, isOpenedOrInFrontend })),
  )
