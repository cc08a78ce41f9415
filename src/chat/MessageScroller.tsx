import { Component, createRef, type ReactNode } from 'react'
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
  /** Without the room that the block has taken, the oldest rows would move when it goes. */
  #hadOlder = false

  override componentDidMount() {
    for (const { current } of [this.#scroller, this.#rows])
      if (current) this.#sizes.observe(current)
    this.#settle(undefined)
  }

  override componentWillUnmount() {
    this.#sizes.disconnect()
  }

  override getSnapshotBeforeUpdate(): Hold {
    const row = this.#visibleRows()[0]
    return { row, top: row?.getBoundingClientRect().top ?? 0 }
  }

  override componentDidUpdate(_props: Props, _state: unknown, hold: Hold) {
    this.#settle(hold)
  }

  override render() {
    const { isFirstPage, isLastPage } = this.props.data
    this.#hadOlder ||= !isFirstPage
    return (
      <div
        ref={this.#scroller}
        id="MessageList"
        className={styles.scroller}
        onScroll={() => this.#onScroll()}
      >
        {this.#hadOlder && <LoadingBlock isLoading={!isFirstPage} />}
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
    if (scrollStatus === ScrollStatus.TO_TARGET) this.#showTarget(hold)
    else if (!hold || this.#isAtNewest || isToBottom(scrollStatus)) this.#scrollToBottom()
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

  #showTarget(hold: Hold | undefined) {
    this.#isAtNewest = false
    const target = getSequenceTarget(Number(requestServices.getSequence('assign')))
    if (target) showTarget(target, hold?.row?.isConnected === true)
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
    const seen = this.#visibleRows()
    const idOf = (row: HTMLElement | undefined) => row?.dataset.id
    chatMessageService.setReader({ first: idOf(seen[0]), last: idOf(seen.at(-1)), isAtBottom })
    if (!isFirstPage && scrollTop < EARLY) requestServices.getPreList()
    if (!isLastPage && below < EARLY) requestServices.getNextList()
  }

  #visibleRows(): HTMLElement[] {
    const [scroller, rows] = [this.#scroller.current, this.#rows.current]
    if (!scroller || !rows) return []
    const { top, bottom } = scroller.getBoundingClientRect()
    return [...rows.querySelectorAll<HTMLElement>(':scope > [data-id]')].filter((row) => {
      const box = row.getBoundingClientRect()
      return box.bottom > top && box.top < bottom
    })
  }
}

const isToBottom = (status: ScrollStatus) =>
  status === ScrollStatus.TO_BOTTOM || status === ScrollStatus.TO_BOTTOM_SMOOTHLY
