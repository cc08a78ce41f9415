import type { ReactNode } from 'react'
import { IconButton } from '../../components/IconButton/IconButton'
import styles from './TitleBar.module.css'

interface TitleBarButtonProps {
  label: string
  className?: string
  /** What the button opens or holds is on. */
  isActive?: boolean
  onClick: () => void
  children: ReactNode
}

export function TitleBarButton({
  label,
  className = '',
  isActive,
  onClick,
  children,
}: TitleBarButtonProps) {
  return (
    <IconButton
      label={label}
      aria-pressed={isActive}
      className={`${styles.button} ${className}`}
      onClick={onClick}
    >
      {children}
    </IconButton>
  )
}
