import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { getSingleInstance } from '../../services/service-look-up'
import { MessageServices } from './message-services'

const MaxFontCountLimit = 300
const MaxTextHeight = 200

/**
 * Folds texts that are long and high. They are clipped from their first frame on, so that nothing
 * below them moves, and drawn chunk by chunk as far as they show.
 */
export function useFold(ID: string, text: string, chunks: number, isAllowed: boolean) {
  const box = useRef<HTMLDivElement>(null)
  const [width, setWidth] = useState(0)
  const [isFoldable, setIsFoldable] = useState(false)
  const [isOpen, setIsOpen] = useState(false)
  const [shown, setShown] = useState(1)
  const mayFold = isAllowed && text.length > MaxFontCountLimit
  const isFolded = mayFold && !isOpen

  // biome-ignore lint/correctness/useExhaustiveDependencies: the height follows from these
  useLayoutEffect(() => {
    if (!isFolded || !box.current) return
    const isHigher = box.current.scrollHeight > MaxTextHeight
    if (!isHigher && shown < chunks) setShown(shown + 1)
    else setIsFoldable(isHigher)
  }, [isFolded, text, shown, chunks, width])

  useEffect(() => {
    if (isFolded || shown >= chunks) return
    const timer = setTimeout(() => setShown(shown + 1))
    return () => clearTimeout(timer)
  }, [isFolded, shown, chunks])

  const fold = (isFolding: boolean) => {
    setIsOpen(!isFolding)
    if (isFolding) setShown(1)
  }

  useEffect(() => {
    if (!mayFold || !box.current) return
    let last = box.current.clientWidth
    const observer = new ResizeObserver(([entry]) => {
      const now = entry?.target.clientWidth ?? last
      if (now === last) return
      last = now
      setIsOpen(false)
      setShown(1)
      setWidth(now)
    })
    observer.observe(box.current)
    return () => observer.disconnect()
  }, [mayFold])

  useEffect(() => {
    if (!isFoldable) return
    const event = { ID, foldEnable: true }
    getSingleInstance(MessageServices).handleCommonTextEvent('TEXT_FOLD_ENABLE', event)
  }, [ID, isFoldable])

  return {
    box,
    shown,
    isFolded,
    isFoldable: mayFold && isFoldable,
    toggle: () => fold(isOpen),
  }
}
