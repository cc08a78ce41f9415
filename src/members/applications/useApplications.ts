import { uniqBy } from 'es-toolkit'
import { useCallback, useEffect, useRef, useState } from 'react'
import { notify } from '../../components/ToastHost/notify'
import { LatestLoad } from '../../services/latest-load'
import { useRetries } from '../../timing/useRetries'
import type { Id } from '../user-card-info'
import { type JoinApplyRecord, PENDING, queryApplications, type Tab } from './join-applications'

const PAGE_SIZE = 20

interface Shown {
  records: JoinApplyRecord[]
  hasMore: boolean
  hasLoaded: boolean
  isLoading: boolean
  hasFailed: boolean
}

const nothing: Shown = {
  records: [],
  hasMore: true,
  hasLoaded: false,
  isLoading: false,
  hasFailed: false,
}

/** The applications of one tab, in pages. */
export function useApplications(firstChannelId: Id, tab: Tab) {
  const [shown, setShown] = useState(nothing)
  const [pendingCount, setPendingCount] = useState(0)
  const [loads] = useState(() => new LatestLoad())
  const isWanted = useRef((): boolean => false)
  const cards = useRef<JoinApplyRecord[]>([])
  /** A page that was on its way may still hold them. */
  const decided = useRef(new Set<number>())
  const hasTold = useRef(false)
  useEffect(() => {
    cards.current = shown.records
  }, [shown.records])

  const loadNext = useCallback(async () => {
    const wanted = isWanted.current
    setShown((before) => ({ ...before, isLoading: true }))
    const page = await loadPage(firstChannelId, tab, cards)
    if (!wanted()) return
    if (page.failure !== undefined) {
      if (!hasTold.current) notify('info', page.failure)
      hasTold.current = true
      setShown((before) => ({ ...before, isLoading: false, hasFailed: true }))
      return
    }
    hasTold.current = false
    if (tab === PENDING) setPendingCount(page.total)
    const records = page.records.filter(({ applyId }) => !decided.current.has(applyId))
    setShown((before) => ({
      records: uniqBy([...before.records, ...records], ({ applyId }) => applyId),
      hasMore: page.hasMore,
      hasLoaded: true,
      isLoading: false,
      hasFailed: false,
    }))
  }, [firstChannelId, tab])

  useEffect(() => {
    isWanted.current = loads.start()
    cards.current = []
    decided.current.clear()
    hasTold.current = false
    setShown(nothing)
    loadNext()
    return () => loads.end()
  }, [loads, loadNext])
  useRetries(shown.hasFailed, loadNext)

  const countPending = async () => {
    const query = { firstChannelId, applyStatus: PENDING, pageIndex: 1, pageSize: 1 } as const
    const reply = await queryApplications(query)
    if (reply?.error === 0) setPendingCount(reply.data?.total ?? 0)
  }
  /** The card shows it, or leaves those that wait. */
  const decide = ({ applyId, ...decision }: Partial<JoinApplyRecord>) => {
    if (applyId !== undefined && tab === PENDING) decided.current.add(applyId)
    setShown((before) => ({
      ...before,
      records:
        tab === PENDING
          ? before.records.filter((record) => record.applyId !== applyId)
          : before.records.map((record) =>
              record.applyId === applyId ? { ...record, ...decision } : record,
            ),
    }))
    countPending()
  }
  return { ...shown, pendingCount, loadNext, decide }
}

/**
 * Decided applications leave the server's list of those that wait as well: the next page is counted by
 * the cards that are still shown, and goes on where it holds nothing new.
 */
async function loadPage(
  firstChannelId: Id,
  applyStatus: Tab,
  cards: { current: JoinApplyRecord[] },
) {
  const first = Math.floor(cards.current.length / PAGE_SIZE) + 1
  for (let pageIndex = first; ; pageIndex += 1) {
    const reply = await queryApplications({
      firstChannelId,
      applyStatus,
      pageIndex,
      pageSize: PAGE_SIZE,
    })
    if (reply?.error !== 0) return { failure: reply?.msg || '网络异常，请稍后再试' }
    const { records = [], total = 0, size = PAGE_SIZE } = reply.data ?? {}
    const known = new Set(cards.current.map(({ applyId }) => applyId))
    const isNew = records.some(({ applyId }) => !known.has(applyId))
    const hasMore = records.length >= size
    if (isNew || !hasMore) return { records, total, hasMore, failure: undefined }
  }
}
