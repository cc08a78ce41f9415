/*
 * Draws the entries of a mention list as a listbox and keeps the highlighted one in view. It holds
 * no state of its own: the index comes from the caller, and pointing, picking and nearing the end
 * are reported back through callbacks.
 */
import { type ReactNode, useEffect, useRef } from 'react'
import { Empty } from '../../components/Empty/Empty'
import { Spinner } from '../../components/Spinner/Spinner'
import styles from './Mentions.module.css'

interface MentionListViewProps<Entry> {
  label: string
  entries: readonly Entry[]
  index: number
  isLoading: boolean
  /** Says that there is nothing, below entries that are always there. */
  isEmpty?: boolean
  keyOf: (entry: Entry) => string
  /** Stands above its entry. */
  headerOf?: (index: number) => ReactNode
  draw: (entry: Entry) => ReactNode
  onPick: (entry: Entry) => void
  onPoint?: (entry: Entry, index: number) => void
  onScrollEnd?: () => void
}

/**
 * In pixels. With 1000 of content, 700 scrolled and 250 visible, 50 are left and more is asked
 * for. Each scroll event within this range asks again, so `onScrollEnd` must bear repeated calls.
 */
const NEAR = 60

export function MentionList<Entry>(props: MentionListViewProps<Entry>) {
  const { label, entries, index, isLoading, keyOf, headerOf, draw, onPick } = props
  // A caller whose list has fixed entries decides for itself when it counts as empty.
  const { isEmpty = entries.length === 0 } = props
  const list = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // Finds the entry by its position among the options, so each entry must draw exactly one
    // element of that role.
    const entry = list.current?.querySelectorAll('[role=option]')[index]
    entry?.scrollIntoView({ block: 'nearest' })
    // Scrolling to the nearest edge would leave a header above the first entry hidden.
    if (index === 0) list.current?.scrollTo({ top: 0 })
  }, [index])
  return (
    <div
      ref={list}
      role="listbox"
      aria-label={label}
      aria-busy={isLoading}
      tabIndex={-1}
      className={styles.list}
      onScroll={({ currentTarget: { scrollHeight, scrollTop, clientHeight } }) => {
        // On scaled displays a list never stands exactly at its end.
        if (scrollHeight - scrollTop - clientHeight < NEAR) props.onScrollEnd?.()
      }}
    >
      {entries.map((entry, position) => (
        <div key={keyOf(entry)} className={styles.item}>
          {headerOf?.(position)}
          <button
            type="button"
            role="option"
            tabIndex={-1}
            aria-selected={position === index}
            className={styles.entry}
            onPointerMove={() => props.onPoint?.(entry, position)}
            onClick={() => onPick(entry)}
          >
            {draw(entry)}
          </button>
        </div>
      ))}
      {isEmpty &&
        (isLoading ? (
          <div className={styles.waiting}>
            <Spinner />
          </div>
        ) : (
          <Empty size={100} />
        ))}
    </div>
  )
}
