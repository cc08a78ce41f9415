import type { CSSProperties } from 'react'
import styles from './RoleTag.module.css'

const NO_COLOUR = '#ccc'

interface RoleTagProps {
  color: string | undefined
  className?: string | undefined
  children: string
}

/** The identity group that a member shows beside his name. */
export const RoleTag = ({ color, className = '', children }: RoleTagProps) => (
  <span
    className={`${styles.tag} ${className}`}
    style={{ '--role': color || NO_COLOUR } as CSSProperties}
  >
    {children}
  </span>
)
