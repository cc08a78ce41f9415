import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { parseJson } from '../../text/json'

const KEY = 'zv-channel-groups-scroll-position'

const read = () => (parseJson(localStorage.getItem(KEY)) ?? {}) as Record<number, number>

/** Where the user left each channel's rooms. */
export function useScrollMemory(
  firstChannelId: number,
  hasRows: boolean,
  scroller: RefObject<HTMLElement | null>,
) {
  const isRestored = useRef(false)
  useLayoutEffect(() => {
    if (!hasRows || isRestored.current || !scroller.current) return
    isRestored.current = true
    const top = read()[firstChannelId]
    if (top) scroller.current.scrollTop = top
  }, [firstChannelId, hasRows, scroller])
  useEffect(() => {
    const element = scroller.current
    const store = () => {
      const positions = { ...read(), [firstChannelId]: Math.round(element?.scrollTop ?? 0) }
      localStorage.setItem(KEY, JSON.stringify(positions))
    }
    element?.addEventListener('scrollend', store)
    return () => element?.removeEventListener('scrollend', store)
  }, [firstChannelId, scroller])
}
