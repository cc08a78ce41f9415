import { type ComponentProps, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import styles from './Popup.module.css'

interface PopupProps extends ComponentProps<'div'> {
  /** Where it opens, in the window. It is moved until it is wholly in view. */
  at: { x: number; y: number }
  role: 'dialog' | 'menu'
  label: string
  onClose: () => void
}

const MARGIN = 8

export const clamp = (start: number, size: number, room: number) =>
  Math.max(MARGIN, Math.min(start, room - size - MARGIN))

/** Something small above everything else. It lets clicks beside it through, which close it as well. */
export function Popup({ at, role, label, onClose, className = '', ...rest }: PopupProps) {
  const popup = useRef<HTMLDivElement>(null)
  const close = useEffectEvent(onClose)

  useLayoutEffect(() => {
    const element = popup.current
    if (!element) return
    if (!element.matches(':popover-open')) element.showPopover()
    const place = () => {
      const { width, height } = element.getBoundingClientRect()
      element.style.left = `${clamp(at.x, width, innerWidth)}px`
      element.style.top = `${clamp(at.y, height, innerHeight)}px`
    }
    place()
    // What it waits for may make it larger.
    const observer = new ResizeObserver(place)
    observer.observe(element)
    return () => observer.disconnect()
  }, [at.x, at.y])

  useLayoutEffect(() => {
    const before = document.activeElement
    const element = popup.current
    return () => {
      const hasFocus = element?.contains(document.activeElement)
      if (hasFocus && before instanceof HTMLElement) before.focus({ preventScroll: true })
    }
  }, [])

  useEffect(() => {
    const ended = new AbortController()
    const options = { capture: true, signal: ended.signal }
    const closeBeside = ({ target }: Event) => {
      if (!popup.current?.contains(target as Node)) close()
    }
    addEventListener('pointerdown', closeBeside, options)
    addEventListener('blur', () => close(), { signal: ended.signal })
    addEventListener('resize', () => close(), { signal: ended.signal })
    return () => ended.abort()
  }, [])

  return (
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: each of its roles has a name
    <div
      {...rest}
      ref={popup}
      popover="manual"
      role={role}
      aria-label={label}
      tabIndex={-1}
      className={`${styles.popup} ${className}`}
    />
  )
}
