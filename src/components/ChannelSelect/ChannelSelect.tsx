import { type KeyboardEvent, useId, useLayoutEffect, useRef, useState } from 'react'
import { Icon } from '../Icon/Icon'
import { IconButton } from '../IconButton/IconButton'
import styles from './ChannelSelect.module.css'

interface SelectItem<Value> {
  text: string
  value: Value
}

interface ChannelSelectProps<Value> {
  list: readonly SelectItem<Value>[]
  /** "" is no choice. */
  value?: Value | ''
  onChange: (value: Value | '') => void
  placeholder?: string
  /** Tells the selects of a page apart. */
  modalName?: string
  label?: string
  /** What is typed looks for items, which `onSearch` brings into the list. */
  showSearch?: boolean
  onSearch?: (text: string) => void
  allowClear?: boolean
  disabled?: boolean
}

/** One of several, whose list may be longer than anybody would read. */
export function ChannelSelect<Value extends string | number>(props: ChannelSelectProps<Value>) {
  const { list, value = '', onChange, placeholder = '未设置', modalName = 'default' } = props
  const { showSearch = false, onSearch = () => {}, allowClear = false, disabled = false } = props
  const [isOpen, setIsOpen] = useState(false)
  const [word, setWord] = useState('')
  const [marked, setMarked] = useState(0)
  const input = useRef<HTMLInputElement>(null)
  const listId = useId()
  const chosen = list.findIndex((item) => item.value === value)
  const text = list[chosen]?.text ?? ''

  function open() {
    setIsOpen(true)
    setMarked(Math.max(0, chosen))
  }
  function search(typed: string) {
    setWord(typed)
    setMarked(0)
    onSearch(typed)
  }
  function close() {
    setIsOpen(false)
    setWord('')
  }
  function choose(item?: SelectItem<Value>) {
    if (item) onChange(item.value)
    close()
  }
  function clear() {
    if (word) search('')
    onChange('')
    input.current?.focus()
  }

  function answerKey(event: KeyboardEvent) {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    if (step && isOpen) setMarked((marked + step + list.length) % (list.length || 1))
    else if (step || (event.key === 'Enter' && !isOpen)) open()
    else if (event.key === 'Enter') choose(list[marked])
    else if (event.key === 'Escape' && isOpen) close()
    else return
    event.preventDefault()
    // Escape would also close the dialog around it.
    event.stopPropagation()
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: its field has the role
    <div
      id={`channelSelect-${modalName}`}
      className={styles.select}
      aria-disabled={disabled}
      onBlur={({ currentTarget, relatedTarget }) => {
        if (!currentTarget.contains(relatedTarget)) close()
      }}
      onKeyDown={answerKey}
      onMouseDown={(event) => {
        const target = event.target as Element
        if (target.closest('input, button, [role=listbox]')) return
        // The arrow and the frame belong to the field.
        event.preventDefault()
        input.current?.focus()
        input.current?.click()
      }}
    >
      {showSearch && <Icon type="search" size={16} />}
      <input
        ref={input}
        role="combobox"
        aria-label={props.label ?? placeholder}
        aria-expanded={isOpen}
        aria-controls={listId}
        readOnly={!showSearch}
        disabled={disabled}
        value={showSearch && isOpen ? word : text}
        placeholder={text || placeholder}
        onClick={isOpen && !word ? close : open}
        onChange={({ target }) => {
          open()
          search(target.value)
        }}
      />
      {(word || (allowClear && value !== '')) && (
        <IconButton label="清除" className={styles.clear} onClick={clear}>
          <Icon type="close" size={12} />
        </IconButton>
      )}
      <Icon type="arrow-down" size={16} className={styles.arrow ?? ''} />
      {isOpen && (
        <Items
          id={listId}
          marked={marked}
          texts={list.map((item) => item.text)}
          onChoose={(index) => choose(list[index])}
        />
      )}
    </div>
  )
}

interface ItemsProps {
  id: string
  texts: string[]
  marked: number
  onChoose: (index: number) => void
}

function Items({ id, texts, marked, onChoose }: ItemsProps) {
  const popup = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => popup.current?.showPopover(), [])
  useLayoutEffect(() => {
    popup.current?.children[marked]?.scrollIntoView({ block: 'nearest' })
  }, [marked])
  return (
    <div ref={popup} id={id} popover="manual" role="listbox" tabIndex={-1} className={styles.list}>
      {texts.map((text, index) => (
        <button
          // biome-ignore lint/suspicious/noArrayIndexKey: two may have the same text
          key={index}
          type="button"
          role="option"
          aria-selected={index === marked}
          tabIndex={-1}
          className={styles.item}
          onClick={() => onChoose(index)}
        >
          {text}
        </button>
      ))}
      {texts.length === 0 && <p className={styles.empty}>暂无数据</p>}
    </div>
  )
}
