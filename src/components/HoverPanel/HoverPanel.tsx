import { type ReactNode, useEffect, useId, useRef, useState } from 'react'
import styles from './HoverPanel.module.css'

interface HoverPanelProps {
  /** What opens the panel. */
  trigger: ReactNode
  /** Names a trigger that has no text. */
  label?: string
  children: ReactNode
}

/** Details that open while the pointer or the focus is on their trigger or in them. */
export function HoverPanel({ trigger, label, children }: HoverPanelProps) {
  const id = useId()
  const panel = useRef<HTMLSpanElement>(null)
  const [isDismissed, setIsDismissed] = useState(false)

  useEffect(() => {
    const dismiss = (event: KeyboardEvent) => {
      if (event.key !== 'Escape') return
      if (!panel.current?.checkVisibility({ visibilityProperty: true })) return
      event.preventDefault()
      setIsDismissed(true)
    }
    // Ahead of the window, which would close by the same key.
    addEventListener('keydown', dismiss, { capture: true })
    return () => removeEventListener('keydown', dismiss, { capture: true })
  }, [])

  const reopen = () => setIsDismissed(false)
  return (
    <span className={styles.place} data-dismissed={isDismissed}>
      <button
        type="button"
        className={styles.trigger}
        aria-label={label}
        aria-describedby={id}
        onPointerEnter={reopen}
        onFocus={reopen}
      >
        {trigger}
      </button>
      <span ref={panel} id={id} className={styles.panel}>
        {children}
      </span>
    </span>
  )
}
