import { uniqBy } from 'es-toolkit'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { notify } from '../components/ToastHost/notify'
import { useWhenSeen } from '../components/useWhenSeen'
import { LatestLoad } from '../services/latest-load'
import { useRetries } from '../timing/useRetries'
import type { Id } from './identity-groups/records'

/** Of a page that is known to have none behind it. */
interface LastPage<Row> {
  lastRows: Row[]
}

interface Pages<Row> {
  /** Another text begins the list anew. */
  search: string
  /** Gives a page, from 1 on, and none of the rows behind the last. A failure says why. */
  load: (page: number, search: string) => Promise<Row[] | LastPage<Row>>
  /** By which rows are known; by their users without it. */
  toKey?: (row: Row) => Id
  /** What is known before the first answer. */
  known?: readonly Row[]
}

/**
 * A long list, which goes on as soon as its `end` is seen. What fails is told once and repeated; until
 * then there is what was loaded before.
 */
export function usePages<Row extends { hashUid: Id }>({
  search,
  load,
  toKey = ({ hashUid }) => hashUid,
  known = [],
}: Pages<Row>) {
  const [list, setList] = useState({ rows: known, page: 0, isWhole: false })
  const [state, setState] = useState<'idle' | 'loading' | 'failed'>('loading')
  const [loads] = useState(() => new LatestLoad())
  const asked = useRef(1)
  const hasTold = useRef(false)

  async function loadPage(page: number, text = search) {
    const isWanted = loads.start()
    asked.current = page
    setState('loading')
    const found = await load(page, text).catch((failure: Error) => failure)
    if (!isWanted()) return
    const hasFailed = found instanceof Error
    if (hasFailed && !hasTold.current) notify('info', found.message || '网络繁忙')
    hasTold.current = hasFailed
    setState(hasFailed ? 'failed' : 'idle')
    if (hasFailed) return
    const isLast = 'lastRows' in found
    const added = isLast ? found.lastRows : found
    setList(({ rows }) => ({
      rows: uniqBy(page === 1 ? added : [...rows, ...added], (row) => String(toKey(row))),
      page,
      isWhole: isLast || added.length === 0,
    }))
  }
  const start = useEffectEvent((text: string) => loadPage(1, text))
  useEffect(() => {
    start(search)
    return () => loads.end()
  }, [search, loads])
  useRetries(state === 'failed', () => loadPage(asked.current))

  const end = useWhenSeen<HTMLDivElement>(
    () => loadPage(list.page + 1),
    !list.isWhole && state === 'idle',
  )

  return {
    rows: list.rows,
    isWhole: list.isWhole,
    /** Also while a failed load waits to be repeated. */
    isLoading: state !== 'idle',
    /** For an element behind the rows. */
    end,
    reload: () => loadPage(1),
  }
}
