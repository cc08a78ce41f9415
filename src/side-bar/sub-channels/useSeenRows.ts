import { type RefObject, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { dot } from '../../analytics/dots'
import { parseJson } from '../../text/json'
import type { SideBarRow } from './rows'

/** Holds what a page that ended had not reported yet. */
const KEY = '_DOT_200500J01002'
const FIRST_LOOK = 1000

function report(firstChannelId: number, ids: Iterable<number>) {
  const ext = { _pinid: firstChannelId, _s_pinid_list: [...ids].join(',') }
  dot.view('200500J01002', ext)
}

function reportLeftOver() {
  const left = parseJson(localStorage.getItem(KEY)) as { id?: number; dot?: number[] } | undefined
  if (left?.id && left.dot?.length) report(left.id, left.dot)
  localStorage.setItem(KEY, '{}')
}

/** Reports which rooms the user has seen, once he leaves their channel. Rows above the view count. */
export function useSeenRows(
  firstChannelId: number,
  rows: readonly SideBarRow[],
  scroller: RefObject<HTMLElement | null>,
) {
  const seen = useRef(new Set<number>())
  const note = () => {
    const drawn = [...(scroller.current?.querySelectorAll<HTMLElement>('[data-index]') ?? [])]
    const bottom = scroller.current?.getBoundingClientRect().bottom ?? 0
    const last = drawn.findLast((row) => row.getBoundingClientRect().bottom <= bottom)
    for (const row of rows.slice(0, Number(last?.dataset.index ?? -1) + 1)) {
      if (row.kind === 'room') seen.current.add(row.id)
    }
  }
  const noteNow = useEffectEvent(note)
  // A layout effect ends while the rows still stand there.
  useLayoutEffect(() => {
    const ids = seen.current
    reportLeftOver()
    const timer = setTimeout(() => noteNow(), FIRST_LOOK)
    const keep = () =>
      localStorage.setItem(
        KEY,
        JSON.stringify({ id: firstChannelId, dot: [...ids], rid: firstChannelId }),
      )
    addEventListener('pagehide', keep)
    return () => {
      clearTimeout(timer)
      removeEventListener('pagehide', keep)
      if (ids.size === 0) noteNow()
      report(firstChannelId, ids)
      ids.clear()
    }
  }, [firstChannelId])
  return note
}
