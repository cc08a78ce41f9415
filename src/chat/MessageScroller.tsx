import { Component, createRef, type ReactNode } from 'react'
import { InteractServices } from '../services/dialog-bus/interact-services'
import { getSingleInstance } from '../services/service-look-up'
import { requestServices } from './chat-content-request-services'
import { type ChatMessageData, chatMessageService } from './chat-message-service'
import { LoadingBlock } from './LoadingBlock'
import { ScrollStatus } from './list/room'
import styles from './MessageScroller.module.css'
import { getSequenceTarget } from './message-elements'
import { SCROLL_BOTTOM_DISTANCE } from './message-list'
import { showTarget } from './show-target'

interface Props {
  data: ChatMessageData
  children: ReactNode
}

/** A row that the reader sees, and where its text begins. */
interface Held {
  row: HTMLElement
  top: number
}

/** More is loaded before the reader gets to the end of what there is. */
const EARLY = 400
const BLOCK_HEIGHT = 110
/** When rows have come and gone, the reader may be at the end again without having scrolled. */
const UNTIL_CALM = 100

/**
 * Scrolls the messages, and moves no row that is being read: at the newest message it stays there,
 * anywhere else the visible rows stay where they are, whatever comes, goes or changes its height.
 */
export class MessageScroller extends Component<Props> {
  readonly #scroller = createRef<HTMLDivElement>()
  readonly #rows = createRef<HTMLDivElement>()
  readonly #sizes = new ResizeObserver(() =>
    this.#isAtNewest ? this.#scrollToBottom() : this.#keep(),
  )
  readonly #changes = new MutationObserver((changes) => {
    const folds = changes.filter(({ attributeName }) => attributeName === 'aria-expanded')
    // What the reader opens he reads from where he is, also in the newest message.
    if (folds.some(({ target }) => (target as Element).ariaExpanded === 'true')) {
      this.#isAtNewest = false
    }
    // A row that changes by itself may shrink the list, and the browser would scroll it to its end.
    else if (!this.#isAtNewest) this.#keep()
    if (folds.length > 0) this.#onScroll(true)
  })
  #isAtNewest = true
  /** What he saw when he last scrolled: older messages may come in between and above. */
  #held: readonly Held[] = []
  #lastTop = 0
  #lastHeight = 0
  /** The oldest rows would move if the block above them went: it does once nobody sees it. */
  #hasBlockAbove = false
  #checking: ReturnType<typeof setTimeout> | undefined

  override componentDidMount() {
    for (const { current } of [this.#scroller, this.#rows])
      if (current) this.#sizes.observe(current)
    if (this.#rows.current) {
      const kinds = { childList: true, subtree: true, attributeFilter: ['class', 'aria-expanded'] }
      this.#changes.observe(this.#rows.current, kinds)
    }
    this.#scrollToBottom()
    this.#settle()
  }

  override componentWillUnmount() {
    this.#sizes.disconnect()
    this.#changes.disconnect()
    clearTimeout(this.#checking)
  }

  override getSnapshotBeforeUpdate() {
    // The browser may not have told yet.
    if (this.#hasReaderScrolled()) this.#look(true)
    return null
  }

  override componentDidUpdate() {
    this.#settle()
  }

  override render() {
    const { isFirstPage, isLastPage, scrollStatus } = this.props.data
    this.#hasBlockAbove = !isFirstPage || (this.#hasBlockAbove && !isLeading(scrollStatus))
    return (
      <div
        ref={this.#scroller}
        id="MessageList"
        className={styles.scroller}
        onScroll={() => this.#onScrollEvent()}
      >
        {this.#hasBlockAbove && <LoadingBlock isLoading={!isFirstPage} />}
        <div ref={this.#rows} className={styles.rows}>
          {this.props.children}
        </div>
        {!isLastPage && <LoadingBlock isLoading />}
      </div>
    )
  }

  /** Right after the rows were drawn, before anybody sees them. */
  #settle() {
    const { scrollStatus } = this.props.data
    const isLed = this.#isAtNewest || isLeading(scrollStatus)
    if (scrollStatus === ScrollStatus.TO_TARGET) this.#showTarget()
    else if (isLed) this.#scrollToBottom()
    else this.#keep()
    if (scrollStatus !== ScrollStatus.NONE) {
      chatMessageService.updateSingle({ key: 'scrollStatus', value: ScrollStatus.NONE })
    }
    this.#onScroll(isLed)
  }

  /**
   * What the reader looks at stays where it is: the first text that he sees from its beginning, or a
   * long one that fills most of the view. The browser does that itself, except at the very top, where
   * the text that was read has gone, and below a half-hidden row that grows. A row that filled the view
   * and has shrunk out of it comes back.
   */
  #keep() {
    const scroller = this.#scroller.current
    if (!scroller) return
    const { top: start, height } = scroller.getBoundingClientRect()
    const rows = this.#held.flatMap(({ row, top }) => {
      const moved = textTopOf(row) - top
      const bottom = row.getBoundingClientRect().bottom - moved
      return row.isConnected ? { row, top, moved, bottom } : []
    })
    const isRead = ({ top, bottom }: (typeof rows)[number]) =>
      top >= start || bottom > start + height / 2
    const kept = rows.find(isRead) ?? rows.find(({ bottom }) => bottom > start)
    if (!kept) rows[0]?.row.scrollIntoView({ block: 'nearest' })
    else if (Math.abs(kept.moved) >= 1) scroller.scrollTop += kept.moved
    this.#held = rows.map(toHeld)
    this.#lastTop = scroller.scrollTop
    this.#lastHeight = scroller.scrollHeight
  }

  #scrollToBottom() {
    const scroller = this.#scroller.current
    if (!scroller) return
    scroller.scrollTop = scroller.scrollHeight
    this.#lastTop = scroller.scrollTop
    this.#lastHeight = scroller.scrollHeight
  }

  #showTarget() {
    this.#isAtNewest = false
    const target = getSequenceTarget(Number(requestServices.getSequence('assign')))
    if (target) showTarget(target)
  }

  #onScrollEvent() {
    const hasScrolled = this.#hasReaderScrolled()
    // Where a message's menu is open, there is another message now.
    if (hasScrolled) getSingleInstance(InteractServices).emit('CLOSE_OPRATION')
    else if (!this.#isAtNewest) this.#keep()
    this.#onScroll(hasScrolled)
  }

  /** When rows become higher or lower, the browser scrolls by itself. */
  #hasReaderScrolled(): boolean {
    const { scrollTop, scrollHeight } = this.#scroller.current ?? {}
    return scrollTop !== this.#lastTop && scrollHeight === this.#lastHeight
  }

  #onScroll(hasScrolled: boolean) {
    const scroller = this.#scroller.current
    if (!scroller) return
    chatMessageService.setReader(this.#look(hasScrolled))
    this.#loadMore()
    clearTimeout(this.#checking)
    this.#checking = setTimeout(() => this.#loadMore(), UNTIL_CALM)
    if (this.props.data.isFirstPage && this.#hasBlockAbove && scroller.scrollTop >= BLOCK_HEIGHT) {
      this.#hasBlockAbove = false
      this.forceUpdate()
    }
  }

  /** Finds out where the reader is now. */
  #look(hasScrolled: boolean) {
    const { scrollTop = 0, scrollHeight = 0, clientHeight = 0 } = this.#scroller.current ?? {}
    const below = scrollHeight - scrollTop - clientHeight
    // What grows below him doesn't lead him away from the newest message. He does, even if he has only
    // begun to scroll upwards.
    const isAtBottom =
      below <= 1 ||
      (this.#isAtNewest && scrollTop >= this.#lastTop) ||
      (below < SCROLL_BOTTOM_DISTANCE && scrollTop > this.#lastTop)
    this.#isAtNewest = this.props.data.isLastPage && isAtBottom
    this.#lastTop = scrollTop
    this.#lastHeight = scrollHeight
    // At the newest message there is nothing to hold, and looking for it would cost a layout.
    const rows = this.#isAtNewest ? [] : this.#visibleRows()
    if (hasScrolled || this.#isAtNewest || this.#held.length === 0) {
      this.#held = rows.map((row) => toHeld({ row }))
    }
    return { first: rows[0]?.dataset.id, last: rows.at(-1)?.dataset.id, isAtBottom }
  }

  #loadMore() {
    const scroller = this.#scroller.current
    if (!scroller) return
    const { scrollTop, scrollHeight, clientHeight } = scroller
    const { isFirstPage, isLastPage } = this.props.data
    if (!isFirstPage && scrollTop < EARLY) requestServices.getPreList()
    if (!isLastPage && scrollHeight - scrollTop - clientHeight < EARLY)
      requestServices.getNextList()
  }

  #visibleRows(): HTMLElement[] {
    const [scroller, list] = [this.#scroller.current, this.#rows.current]
    if (!scroller || !list) return []
    const { top, bottom } = scroller.getBoundingClientRect()
    const rows = [...list.querySelectorAll<HTMLElement>(':scope > [data-id]')]
    const placeOf = (isBeyond: (box: DOMRect) => boolean) => {
      let [start, end] = [0, rows.length]
      while (start < end) {
        const middle = (start + end) >> 1
        const box = rows[middle]?.getBoundingClientRect()
        if (box && isBeyond(box)) end = middle
        else start = middle + 1
      }
      return start
    }
    return rows.slice(
      placeOf((box) => box.bottom > top),
      placeOf((box) => box.top >= bottom),
    )
  }
}

const toHeld = ({ row }: Pick<Held, 'row'>): Held => ({ row, top: textTopOf(row) })

/** A header comes and goes above its text, with what stands above the row. */
function textTopOf(row: HTMLElement): number {
  const header = row.querySelector<HTMLElement>(':scope > [data-user-info]')
  return row.getBoundingClientRect().top + (header?.offsetHeight ?? 0)
}

/** To another place than where the reader is. */
const isLeading = (status: ScrollStatus) =>
  status === ScrollStatus.TO_TARGET ||
  status === ScrollStatus.TO_BOTTOM ||
  status === ScrollStatus.TO_BOTTOM_SMOOTHLY
