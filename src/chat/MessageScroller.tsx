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

/** The first row that the reader sees, and where. */
interface Hold {
  row: Element | undefined
  top: number
}

/** More is loaded before the reader gets to the end of what there is. */
const EARLY = 400
const BLOCK_HEIGHT = 110
/** When rows have come and gone, the reader may be at the end again without having scrolled. */
const UNTIL_CALM = 100

/**
 * Scrolls the messages, and moves no row that is being read: at the newest message it stays there,
 * anywhere else the first visible row stays where it is, whatever comes, goes or changes its height.
 */
export class MessageScroller extends Component<Props> {
  readonly #scroller = createRef<HTMLDivElement>()
  readonly #rows = createRef<HTMLDivElement>()
  readonly #sizes = new ResizeObserver(() => this.#isAtNewest && this.#scrollToBottom())
  #isAtNewest = true
  #lastTop = 0
  /** The oldest rows would move if the block above them went: it does once nobody sees it. */
  #hasBlockAbove = false
  #checking: ReturnType<typeof setTimeout> | undefined

  override componentDidMount() {
    for (const { current } of [this.#scroller, this.#rows])
      if (current) this.#sizes.observe(current)
    this.#settle(undefined)
  }

  override componentWillUnmount() {
    this.#sizes.disconnect()
    clearTimeout(this.#checking)
  }

  override getSnapshotBeforeUpdate(): Hold {
    const [row] = this.#isAtNewest ? [] : this.#visibleRows()
    return { row, top: row?.getBoundingClientRect().top ?? 0 }
  }

  override componentDidUpdate(_props: Props, _state: unknown, hold: Hold) {
    this.#settle(hold)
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
  #settle(hold: Hold | undefined) {
    const { scrollStatus } = this.props.data
    if (scrollStatus === ScrollStatus.TO_TARGET) this.#showTarget()
    else if (!hold || this.#isAtNewest || isLeading(scrollStatus)) this.#scrollToBottom()
    else this.#keep(hold)
    if (scrollStatus !== ScrollStatus.NONE) {
      chatMessageService.updateSingle({ key: 'scrollStatus', value: ScrollStatus.NONE })
    }
    this.#onScroll()
  }

  /** The browser keeps the row itself, except at the very top. */
  #keep({ row, top }: Hold) {
    const scroller = this.#scroller.current
    if (!scroller || scroller.scrollTop > 0 || !row?.isConnected) return
    scroller.scrollTop = row.getBoundingClientRect().top - top
  }

  #scrollToBottom() {
    const scroller = this.#scroller.current
    if (!scroller) return
    scroller.scrollTop = scroller.scrollHeight
    this.#lastTop = scroller.scrollTop
  }

  #showTarget() {
    this.#isAtNewest = false
    const target = getSequenceTarget(Number(requestServices.getSequence('assign')))
    if (target) showTarget(target)
  }

  #onScrollEvent() {
    // The reader has scrolled himself: where a message's menu is open, there is another message now.
    if (this.#scroller.current?.scrollTop !== this.#lastTop) {
      getSingleInstance(InteractServices).emit('CLOSE_OPRATION')
    }
    this.#onScroll()
  }

  #onScroll() {
    const scroller = this.#scroller.current
    if (!scroller) return
    const { scrollTop, scrollHeight, clientHeight } = scroller
    const below = scrollHeight - scrollTop - clientHeight
    const { isFirstPage, isLastPage } = this.props.data
    // What grows below the reader doesn't lead him away from the newest message; he does.
    const stays = this.#isAtNewest && scrollTop >= this.#lastTop
    const isAtBottom = below < SCROLL_BOTTOM_DISTANCE || stays
    this.#isAtNewest = isLastPage && isAtBottom
    this.#lastTop = scrollTop
    // At the newest message there is nothing to hold, and looking for it would cost a layout.
    const [first, last] = this.#isAtNewest ? [] : this.#visibleRows()
    chatMessageService.setReader({ first: first?.dataset.id, last: last?.dataset.id, isAtBottom })
    this.#loadMore()
    clearTimeout(this.#checking)
    this.#checking = setTimeout(() => this.#loadMore(), UNTIL_CALM)
    if (isFirstPage && this.#hasBlockAbove && scrollTop >= BLOCK_HEIGHT) {
      this.#hasBlockAbove = false
      this.forceUpdate()
    }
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

  /** The first and the last one. */
  #visibleRows(): [HTMLElement | undefined, HTMLElement | undefined] {
    const [scroller, list] = [this.#scroller.current, this.#rows.current]
    if (!scroller || !list) return [undefined, undefined]
    const { top, bottom } = scroller.getBoundingClientRect()
    const rows = list.querySelectorAll<HTMLElement>(':scope > [data-id]')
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
    return [rows[placeOf((box) => box.bottom > top)], rows[placeOf((box) => box.top >= bottom) - 1]]
  }
}

/** To another place than where the reader is. */
const isLeading = (status: ScrollStatus) =>
  status === ScrollStatus.TO_TARGET ||
  status === ScrollStatus.TO_BOTTOM ||
  status === ScrollStatus.TO_BOTTOM_SMOOTHLY
