import type { ReactNode } from 'react'
import styles from './Badge.module.css'

interface BadgeProps {
  /** For what its user doesn't want to be told of. */
  isQuiet?: boolean
  className?: string | undefined
  children?: ReactNode
}

/** How much waits behind a row. Without a number it is a dot. */
export const Badge = ({ isQuiet = false, className = '', children }: BadgeProps) => (
  <b className={`${styles.badge} ${className}`} data-quiet={isQuiet}>
    {children}
  </b>
)
