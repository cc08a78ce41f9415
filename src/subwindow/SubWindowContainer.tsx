import { type ReactNode, useEffect } from 'react'
import { useStore } from 'zustand'
import { followWindow } from './follow-window'
import { subWindowStore } from './subWindowStore'

/**
 * Holds the app while its window is shown. Most windows drop theirs when they hide, so that the next
 * show starts afresh.
 */
export function SubWindowContainer({ children }: { children: ReactNode }) {
  const isShown = useStore(
    subWindowStore,
    ({ isInitial, isVisible }) =>
      isInitial && (isVisible || !bridgeInfo.getInitialParams().isUnmountOnHide),
  )
  useEffect(followWindow, [])
  return isShown && children
}
