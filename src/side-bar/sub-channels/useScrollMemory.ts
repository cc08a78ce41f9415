import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'

/** Holds the last position beyond the page's life, for the channel that it opens with again. */
const KEY = 'zv-channel-groups-scroll-position'

const positions = new Map<number, number>()
let isFirstList = true

function positionOf(firstChannelId: number): number {
  const last = isFirstList ? Number(localStorage.getItem(KEY)) : 0
  isFirstList = false
  return positions.get(firstChannelId) ?? last
}

/** Shows each channel's rooms where the user left them. */
export function useScrollMemory(
  firstChannelId: number,
  hasRows: boolean,
  scroller: RefObject<HTMLElement | null>,
) {
  const isRestored = useRef(false)
  useLayoutEffect(() => {
    if (!hasRows || isRestored.current || !scroller.current) return
    isRestored.current = true
    const top = positionOf(firstChannelId)
    if (top) scroller.current.scrollTop = top
  }, [firstChannelId, hasRows, scroller])
  useEffect(() => {
    const element = scroller.current
    const store = () => {
      const top = Math.round(element?.scrollTop ?? 0)
      positions.set(firstChannelId, top)
      localStorage.setItem(KEY, String(top))
    }
    element?.addEventListener('scrollend', store)
    return () => element?.removeEventListener('scrollend', store)
  }, [firstChannelId, scroller])
}
