/*
 * Combines a box of chosen tags, a search line inside it and a list of candidates with checkboxes.
 * The typed text becomes `search`, which `usePages` passes to `load` to fill the list. Ticking a
 * row, closing a tag and pressing Backspace all end in `choose`, which updates the tags here and
 * tells the parent. Rows and tags are matched by `idOf`, so an id that is a number in one place
 * and a text in another still counts as the same.
 */
import { useRef, useState } from 'react'
import { usePages } from '../../channels/usePages'
import { Avatar } from '../../components/Avatar/Avatar'
import { Empty } from '../../components/Empty/Empty'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { Spin } from '../../components/Spin/Spin'
import { notify } from '../../components/ToastHost/notify'
import { type Candidate, idOf } from './candidate'
import { MemberName } from './MemberName'
import { MemberSearchEditor } from './MemberSearchEditor'
import styles from './ModalAddUser.module.css'

const MOST = 100
/** Pixels, more than the chosen ones ever take. */
const FAR_DOWN = 5000

interface ModalAddUserProps {
  /** Chosen at first. */
  defaultValues?: readonly Candidate[]
  onChange: (chosen: Candidate[]) => void
  onSearch: (text: string) => Promise<Candidate[]>
  /** Gives a page of all candidates, from 1 on. Without it there are only those that are found. */
  onScroll?: (page: number) => Promise<Candidate[]>
  maxNum?: number
  placeholder?: string
}

/** Chooses several members, topics or publishers. */
export function ModalAddUser(props: ModalAddUserProps) {
  const { defaultValues = [], onChange, onSearch, onScroll } = props
  const { maxNum = MOST, placeholder = '搜索添加成员' } = props
  // Read from the props on the first render alone; a later change of `defaultValues` does not
  // alter the choice.
  const [chosen, setChosen] = useState<readonly Candidate[]>(defaultValues)
  const [search, setSearch] = useState('')
  const box = useRef<HTMLDivElement>(null)
  const line = useRef<HTMLInputElement>(null)
  const { rows, isLoading, isWhole, end } = usePages<Candidate>({
    search,
    known: defaultValues,
    async load(page, text) {
      // A search has a single page, so later pages are empty. Without a text, page 1 puts the
      // first chosen ones ahead of the candidates: defaults [a] and a page [b, c] give [a, b, c],
      // and page 2 follows unchanged. Without `onScroll` just the defaults are listed.
      if (text) return page === 1 ? onSearch(text) : []
      const all = (await onScroll?.(page)) ?? []
      return page === 1 ? [...defaultValues, ...all] : all
    },
  })
  const chosenIds = new Set(chosen.map(idOf))

  // Keeps the tags and the parent in step; setting `chosen` by itself would leave the parent with
  // an older choice.
  function choose(next: Candidate[]) {
    setChosen(next)
    onChange(next)
  }
  const drop = (id: string) => choose(chosen.filter((each) => idOf(each) !== id))
  function toggle(candidate: Candidate) {
    // Dropping is tested before the limit, so that a full choice can still be reduced. With
    // `maxNum` 2 and two chosen, a third is refused with a notice, while a click on one of the two
    // removes it.
    if (chosenIds.has(idOf(candidate))) drop(idOf(candidate))
    else if (chosen.length >= maxNum) notify('info', `单次最多选择${maxNum}个`)
    else {
      choose([...chosen, candidate])
      // Put off until the new tag has been rendered, since the box would otherwise scroll to its
      // former end. The browser cuts the distance down to what can be scrolled.
      setTimeout(() => box.current?.scrollTo({ top: FAR_DOWN }))
    }
  }
  return (
    <div className={styles.picker}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the line in it can be reached by itself */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: as above */}
      <div
        ref={box}
        className={styles.box}
        onClick={({ target }) => {
          const input = line.current
          // A click into the line itself keeps the caret where it was set; a click elsewhere in
          // the box moves it behind the last character.
          if (!input || target === input) return
          input.focus()
          input.setSelectionRange(input.value.length, input.value.length)
        }}
      >
        {chosen.length === 0 && <Icon type="search" size={16} />}
        {chosen.map((each) => (
          <span key={idOf(each)} className={styles.tag}>
            {each.headUrl && <Avatar src={each.headUrl} size={20} />}
            <span>{each.channelNickname || each.nickname}</span>
            <IconButton
              label={`移除${each.channelNickname || each.nickname}`}
              onClick={(event) => {
                // Without this the click would also reach the box, which would take the focus into
                // the search line.
                event.stopPropagation()
                drop(idOf(each))
              }}
            >
              <Icon type="close" size={12} />
            </IconButton>
          </span>
        ))}
        <MemberSearchEditor
          ref={line}
          placeholder={placeholder}
          // Where only found ones are listed, they stay until others are found.
          onSearch={(text) => (text || onScroll) && setSearch(text)}
          onBackspace={() => chosen.length > 0 && choose(chosen.slice(0, -1))}
        />
      </div>
      <Spin show={isLoading} hasBlack={false} containerClassName={styles.candidates}>
        <div className={styles.scroller}>
          {rows.map((candidate) => {
            const isChosen = chosenIds.has(idOf(candidate))
            return (
              <label key={idOf(candidate)} className={styles.candidate}>
                <input type="checkbox" checked={isChosen} onChange={() => toggle(candidate)} />
                <Icon type={isChosen ? 'checkbox-checked' : 'checkbox'} size={16} />
                {candidate.headUrl && <Avatar src={candidate.headUrl} size={28} />}
                <MemberName {...candidate} />
              </label>
            )
          })}
          {rows.length === 0 && !isLoading && <Empty className={styles.empty} />}
          {!isWhole && <div ref={end} className={styles.end} />}
        </div>
      </Spin>
    </div>
  )
}
