/** Actions of the main page's store that its bridge dispatches, by the page's own names. */
export const storeActions = {
  setIsMaximized: (payload: boolean) => ({ type: 'titleBar/setIsMaximized', payload }),
  setIsMinimize: (payload: boolean) => ({ type: 'titleBar/setIsMinimize', payload }),
  setAppVisible: (payload: boolean) => ({ type: 'titleBar/setAppVisible', payload }),
  setWindowActive: (payload: boolean) => ({ type: 'titleBar/setWindowActive', payload }),
  setWindowFocused: (payload: boolean) => ({ type: 'titleBar/setWindowFocused', payload }),
  toggleTop: (payload: boolean) => ({ type: 'titleBar/toggleTop', payload }),
  onlyUpdateFromSource: (payload: number) => ({ type: 'channel/onlyUpdateFromSource', payload }),
}
