import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { getSingleInstance } from '../../services/service-look-up'
import { MessageServices } from './message-services'

const MaxFontCountLimit = 300
const MaxTextHeight = 200
/** Characters that nearly always fill the folded box. */
const ENOUGH = 1000
/** Browsers need not take longer ones. */
const LONGEST_LINK = 8000

/** With the whole of a link that begins there: without its end it would lead elsewhere. */
const startOf = (text: string, length: number) =>
  text.slice(0, length) + text.slice(length, length + LONGEST_LINK).replace(/[^!-~].*/s, '')

/**
 * Folds texts that are long and high. They are clipped from their first frame on, so that nothing
 * below them moves, and no more of them is read and drawn than shows.
 */
export function useFold(ID: string, text: string, isAllowed: boolean) {
  const box = useRef<HTMLDivElement>(null)
  const [width, setWidth] = useState(0)
  const [isFoldable, setIsFoldable] = useState(false)
  const [isOpen, setIsOpen] = useState(false)
  const [length, setLength] = useState(ENOUGH)
  const mayFold = isAllowed && text.length > MaxFontCountLimit
  const isFolded = mayFold && !isOpen

  // biome-ignore lint/correctness/useExhaustiveDependencies: the height follows from these
  useLayoutEffect(() => {
    if (!isFolded || !box.current) return
    const isHigher = box.current.scrollHeight > MaxTextHeight
    if (!isHigher && length < text.length) setLength(length * 4)
    else setIsFoldable(isHigher)
  }, [isFolded, text, length, width])

  useEffect(() => {
    if (!mayFold || !box.current) return
    // Unfolding itself may change the width: the list gets a scroll bar.
    const observer = new ResizeObserver(([entry]) => setWidth(entry?.target.clientWidth ?? 0))
    const fold = () => setIsOpen(false)
    observer.observe(box.current)
    window.addEventListener('resize', fold)
    return () => {
      observer.disconnect()
      window.removeEventListener('resize', fold)
    }
  }, [mayFold])

  useEffect(() => {
    if (!isFoldable) return
    const event = { ID, foldEnable: true }
    getSingleInstance(MessageServices).handleCommonTextEvent('TEXT_FOLD_ENABLE', event)
  }, [ID, isFoldable])

  return {
    box,
    isFolded,
    isFoldable: mayFold && isFoldable,
    /** As much of the text as is needed. */
    needed: isFolded ? startOf(text, length) : text,
    toggle() {
      flushSync(() => setIsOpen(!isOpen))
      // What follows it comes up to the reader, who wants to see what he has folded.
      if (isOpen) box.current?.closest('[data-id]')?.scrollIntoView({ block: 'nearest' })
    },
  }
}
