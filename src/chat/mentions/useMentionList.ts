import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { LatestLoad } from '../../services/latest-load'

export interface MentionListHandle {
  /** Whether the key was meant for the list. */
  takesKey: (event: KeyboardEvent) => boolean
}

interface MentionListOptions<Entry> {
  ref: Ref<MentionListHandle>
  search: string
  load: (search: string) => Promise<Entry[]>
  /** Answers what follows these entries. */
  loadMore?: (entries: Entry[]) => Promise<Entry[]>
  onPick: (entry: Entry) => void
  /** Enter found nobody: the text is sent as it is. */
  onSend: () => void
  onEnd: () => void
  /** Sees keys first, with the highlighted entry. */
  onOtherKey?: (event: KeyboardEvent, entry: Entry | undefined) => boolean
}

interface Found<Entry> {
  /** What was looked for. */
  search: string
  entries: Entry[]
}

const UNTIL_TYPED = 300
/** A key that is held moves this often. */
const HELD_PAUSE = 60

/** The entries of a list that is searched and walked while the text keeps the focus. */
export function useMentionList<Entry>(options: MentionListOptions<Entry>) {
  const { ref, search, onPick, onSend, onEnd } = options
  const [found, setFound] = useState<Found<Entry>>()
  const [isLoading, setLoading] = useState(true)
  const [index, setIndex] = useState(0)
  const loads = useRef(new LatestLoad())
  /** What the latest search looks for, or has found. */
  const asked = useRef<string>(undefined)
  const isComplete = useRef(false)
  const lastMove = useRef(0)
  const newest = useRef(options)
  newest.current = options

  /** The entries for a text, unless a newer search has taken its place. */
  const run = async (text: string): Promise<Entry[] | undefined> => {
    const isWanted = loads.current.start()
    asked.current = text
    setLoading(true)
    const entries = await newest.current.load(text).catch((): Entry[] => [])
    if (!isWanted()) return undefined
    isComplete.current = false
    setFound({ search: text, entries })
    setIndex(0)
    setLoading(false)
    return entries
  }
  const runLatest = useRef(run)
  useEffect(() => {
    const find = () => {
      // Enter may have asked already, and waits for the answer.
      if (asked.current !== search) runLatest.current(search)
    }
    const timer = setTimeout(find, search ? UNTIL_TYPED : 0)
    return () => clearTimeout(timer)
  }, [search])
  useEffect(() => () => loads.current.end(), [])

  const entries = found?.entries ?? []
  const isCurrent = found?.search === search
  /** Whoever goes on typing after an unknown name writes a text. */
  const isOpen = !(found?.search && entries.length === 0 && search.startsWith(found.search))

  async function loadMore() {
    const { loadMore: load } = newest.current
    if (!load || !found || isLoading || isComplete.current) return
    const isWanted = loads.current.start()
    setLoading(true)
    const more = await load(found.entries).catch(() => undefined)
    if (!isWanted()) return
    isComplete.current = more?.length === 0
    if (more?.length) setFound({ ...found, entries: [...found.entries, ...more] })
    setLoading(false)
  }

  function move({ key, repeat, timeStamp }: KeyboardEvent) {
    if (repeat && timeStamp - lastMove.current < HELD_PAUSE) return
    lastMove.current = timeStamp
    const next = index + (key === 'ArrowDown' ? 1 : -1)
    if (next === entries.length) loadMore()
    setIndex(Math.max(0, Math.min(next, entries.length - 1)))
  }

  async function pickFirst() {
    const wanted = await run(search)
    if (!wanted) return
    const [first] = wanted
    if (first) onPick(first)
    else {
      onEnd()
      onSend()
    }
  }

  useImperativeHandle(ref, () => ({
    takesKey(event) {
      const { key, shiftKey } = event
      if (!isOpen) return false
      if (key === 'Escape') {
        event.stopPropagation()
        onEnd()
        return true
      }
      if (options.onOtherKey?.(event, entries[index])) return true
      if (key === 'ArrowDown' || key === 'ArrowUp') {
        if (entries.length > 0) move(event)
        return true
      }
      if (key !== 'Enter' || shiftKey) return false
      const entry = entries[index]
      if (search && !isCurrent) pickFirst()
      else if (entry) onPick(entry)
      else if (isLoading) pickFirst()
      else return false
      return true
    },
  }))
  return { entries, index, isLoading, isOpen, loadMore, setIndex }
}
