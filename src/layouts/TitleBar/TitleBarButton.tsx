import type { ReactNode } from 'react'
import { HintedIconButton } from '../../components/IconButton/HintedIconButton'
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
    <HintedIconButton
      label={label}
      aria-pressed={isActive}
      className={`${styles.button} ${className}`}
      onClick={onClick}
    >
      {children}
    </HintedIconButton>
  )
}
