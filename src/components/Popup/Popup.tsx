import {
  type ComponentProps,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from 'react'
import { createPortal } from 'react-dom'
import { ErrorBoundary } from '../ErrorBoundary'
import { useOnEscape } from '../useOnEscape'
import styles from './Popup.module.css'

/**
 * Where it opens, in the window. It is moved until it is wholly in view. What has a height there
 * stays in view as well: it opens below that, or above.
 */
export interface PopupPlace {
  x: number
  y: number
  height?: number | undefined
}

interface PopupProps extends ComponentProps<'div'> {
  at: PopupPlace
  role: 'dialog' | 'menu'
  label: string
  onClose: () => void
  /** What opened it. A second click there closes it, so that has to be left alone here. */
  button?: RefObject<HTMLElement | null> | undefined
}

const MARGIN = 8
const GAP = 10

export const clamp = (start: number, size: number, room: number) =>
  Math.max(MARGIN, Math.min(start, room - size - MARGIN))

function topOf({ y, height }: PopupPlace, size: number): number {
  if (height === undefined) return clamp(y, size, innerHeight)
  const [below, above] = [y + height + GAP, y - size - GAP]
  return below + size > innerHeight && above >= 0 ? above : clamp(below, size, innerHeight)
}

/** A dialog that opened later lies above it, with all that it opens in turn. */
const isAbove = (popup: Node, target: Element) =>
  target.closest('.MuiModal-root') !== null &&
  Boolean(popup.compareDocumentPosition(target) & Node.DOCUMENT_POSITION_FOLLOWING)

/** Something small above the page. It lets clicks beside it through, which close it as well. */
export function Popup(props: PopupProps) {
  const { at, role, label, onClose, button, className = '', children, ...rest } = props
  const popup = useRef<HTMLDivElement>(null)
  const close = useEffectEvent(onClose)
  const { x, y, height: beside } = at
  useOnEscape(onClose)

  useLayoutEffect(() => {
    const element = popup.current
    if (!element) return
    const place = () => {
      const { width, height } = element.getBoundingClientRect()
      element.style.left = `${clamp(x, width, innerWidth)}px`
      element.style.top = `${topOf({ x, y, height: beside }, height)}px`
    }
    place()
    // What it waits for may make it larger.
    const observer = new ResizeObserver(place)
    observer.observe(element)
    return () => observer.disconnect()
  }, [x, y, beside])

  useLayoutEffect(() => {
    const before = document.activeElement
    const element = popup.current
    // It stands at the page's end, where nobody finds it who opened it by keyboard.
    const isByKey = before?.matches('button:focus-visible')
    if (isByKey || button?.current?.contains(before)) element?.focus()
    return () => {
      const hasFocus = element?.contains(document.activeElement)
      if (hasFocus && before instanceof HTMLElement) before.focus({ preventScroll: true })
    }
  }, [button])

  useEffect(() => {
    const ended = new AbortController()
    const options = { capture: true, signal: ended.signal }
    const closeBeside = ({ target }: Event) => {
      if (!(target instanceof Element)) return
      const isOwn = [popup, button].some((place) => place?.current?.contains(target))
      if (!isOwn && !(popup.current && isAbove(popup.current, target))) close()
    }
    addEventListener('pointerdown', closeBeside, options)
    // What it is about would scroll away, and others take its place.
    if (role === 'menu') addEventListener('wheel', closeBeside, options)
    addEventListener('blur', () => close(), { signal: ended.signal })
    addEventListener('resize', () => close(), { signal: ended.signal })
    // Another page has come.
    addEventListener('popstate', () => close(), { signal: ended.signal })
    return () => ended.abort()
  }, [button, role])

  return createPortal(
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: each of its roles has a name
    <div
      {...rest}
      ref={popup}
      role={role}
      aria-label={label}
      tabIndex={-1}
      className={`${styles.popup} ${className}`}
    >
      <ErrorBoundary fallback={<p className={styles.failed}>内容显示出错</p>}>
        {children}
      </ErrorBoundary>
    </div>,
    document.body,
  )
}
