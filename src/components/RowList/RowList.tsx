import { defaultRangeExtractor, type Range, useVirtualizer } from '@tanstack/react-virtual'
import {
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  type Ref,
  useCallback,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { ErrorBoundary } from '../ErrorBoundary'
import styles from './RowList.module.css'

interface RowListProps<Row> {
  rows: readonly Row[]
  toKey: (row: Row) => string
  /** In pixels, until the row is drawn and measured. */
  toHeight: (row: Row) => number
  /**
   * Draws a row. Its main control has `data-main` and, like its other buttons, the given tabIndex: the
   * whole list is one stop of the Tab key. Who scrolls further than he can see passes rows that need no
   * pictures yet.
   */
  children: (row: Row, tabIndex: 0 | -1, isPassing: boolean) => ReactNode
  label: string
  /** The row that comes into view when it becomes another one, once it is there. */
  shown?: string
  className?: string
  /** What a right click finds where there is no row. */
  'data-role'?: string
  ref?: Ref<HTMLElement>
  onScroll?: () => void
  /** Follows the last row. */
  end?: ReactNode
}

const OVERSCAN = 6

/** The row that the keyboard is at stays drawn, or it would be lost by scrolling. */
const withRow = (indexes: number[], row: number) =>
  row < 0 || indexes.includes(row) ? indexes : [...indexes, row].sort((a, b) => a - b)

/**
 * A long list of which only the rows near the view are drawn. The reader's row stays where it is,
 * whatever comes, goes or changes above it. Arrow keys walk through it.
 */
export function RowList<Row>(props: RowListProps<Row>) {
  const { rows, toKey, toHeight, children, label, shown, className = '' } = props
  const { ref, onScroll, end } = props
  const scroller = useRef<HTMLElement>(null)
  useImperativeHandle(ref, () => scroller.current as HTMLElement)
  const [current, setCurrent] = useState<string>()
  const currentIndex = rows.findIndex((row) => toKey(row) === current)
  const virtualizer = useVirtualizer({
    count: rows.length,
    getScrollElement: () => scroller.current,
    // The same function for the same rows, or all would be laid out anew with every scroll.
    getItemKey: useCallback((index: number) => toKey(rows[index] as Row), [rows, toKey]),
    estimateSize: (index) => toHeight(rows[index] as Row),
    overscan: OVERSCAN,
    rangeExtractor: useCallback(
      (range: Range) => withRow(defaultRangeExtractor(range), currentIndex),
      [currentIndex],
    ),
  })

  const held = useRef<{ key: string; below: number }>(undefined)
  const step = useRef({ to: 0, isBeyondView: false })
  const hold = () => {
    const { scrollTop: top = 0, clientHeight = 0 } = scroller.current ?? {}
    step.current = { to: top, isBeyondView: Math.abs(top - step.current.to) > clientHeight }
    const first = virtualizer.getVirtualItemForOffset(top)
    held.current =
      top > 0 && first ? { key: String(first.key), below: top - first.start } : undefined
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change of the rows moves them
  useLayoutEffect(() => {
    const { key, below } = held.current ?? {}
    const index = key === undefined ? -1 : rows.findIndex((row) => toKey(row) === key)
    const start = virtualizer.measurementsCache[index]?.start
    if (start !== undefined && scroller.current) scroller.current.scrollTop = start + (below ?? 0)
  }, [rows])

  // Afterwards the reader may scroll it away.
  const lastShown = useRef<string>(undefined)
  useEffect(() => {
    if (shown === lastShown.current) return
    const index = rows.findIndex((row) => toKey(row) === shown)
    const [place, view] = [virtualizer.measurementsCache[index], scroller.current]
    if (!place || !view) return
    lastShown.current = shown
    const isInView =
      place.start >= view.scrollTop && place.end <= view.scrollTop + view.clientHeight
    if (!isInView) virtualizer.scrollToIndex(index)
  }, [shown, rows, toKey, virtualizer])

  const items = virtualizer.getVirtualItems()
  const isPassing = virtualizer.isScrolling && step.current.isBeyondView
  const top = virtualizer.scrollOffset ?? 0
  const firstInView = items.find((item) => item.end > top) ?? items[0]
  const reachable = currentIndex < 0 ? String(firstInView?.key) : current

  function focusRow(index: number) {
    const row = rows[index]
    if (!row) return
    setCurrent(toKey(row))
    virtualizer.scrollToIndex(index)
    const focus = () => {
      const control = scroller.current?.querySelector<HTMLElement>(
        `[data-index="${index}"] [data-main]`,
      )
      control?.focus({ preventScroll: true })
      return control
    }
    // A row beyond the drawn ones has to be drawn first.
    if (!focus()) requestAnimationFrame(focus)
  }
  function walk(event: KeyboardEvent) {
    const index = rows.findIndex((row) => toKey(row) === reachable)
    const targets: Record<string, number> = {
      ArrowDown: index + 1,
      ArrowUp: index - 1,
      Home: 0,
      End: rows.length - 1,
    }
    const target = targets[event.key]
    if (target === undefined) return
    event.preventDefault()
    focusRow(target)
  }
  const follow = ({ target }: FocusEvent<HTMLElement>) => {
    const index = Number(target.closest<HTMLElement>('[data-index]')?.dataset.index)
    const row = rows[index]
    if (row) setCurrent(toKey(row))
  }

  return (
    <section
      ref={scroller}
      aria-label={label}
      data-role={props['data-role']}
      className={`${styles.scroller} ${className}`}
      onScroll={() => {
        hold()
        onScroll?.()
      }}
      onKeyDown={walk}
      onFocus={follow}
    >
      <div className={styles.rows} style={{ height: virtualizer.getTotalSize() }}>
        {items.map(({ key, index, start }) => (
          <div
            key={key}
            ref={virtualizer.measureElement}
            data-index={index}
            className={styles.row}
            style={{ transform: `translateY(${start}px)` }}
          >
            <ErrorBoundary subject={rows[index]} fallback={null}>
              {children(rows[index] as Row, key === reachable ? 0 : -1, isPassing)}
            </ErrorBoundary>
          </div>
        ))}
      </div>
      {end && <div className={styles.end}>{end}</div>}
    </section>
  )
}
