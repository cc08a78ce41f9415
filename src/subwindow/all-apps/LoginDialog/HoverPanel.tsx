import { type ReactNode, useId } from 'react'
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
  return (
    <span className={styles.place}>
      <button type="button" className={styles.trigger} aria-label={label} aria-describedby={id}>
        {trigger}
      </button>
      <span id={id} className={styles.panel}>
        {children}
      </span>
    </span>
  )
}
