import DialogTitle from '@mui/material/DialogTitle'
import type { CSSProperties, ReactNode } from 'react'
import { Icon } from '../Icon/Icon'
import { IconButton } from '../IconButton/IconButton'
import styles from './Dialog.module.css'

/** What a dragable dialog is moved by. */
export const DRAG_HANDLE = 'draggable-dialog-title'

interface DialogHeaderProps {
  children?: ReactNode
  titleStyle?: CSSProperties
  titleLeft?: boolean
  className?: string
  dragable?: boolean
  closeable?: boolean
  onClose?: () => void
}

export function DialogHeader({
  children,
  titleStyle,
  titleLeft = false,
  className = '',
  dragable = false,
  closeable = false,
  onClose,
}: DialogHeaderProps) {
  return (
    <header
      id={DRAG_HANDLE}
      className={`${styles.header} ${className}`}
      data-dragable={dragable}
      data-left={titleLeft}
    >
      <DialogTitle className={styles.title} style={titleStyle}>
        {children}
      </DialogTitle>
      {closeable && (
        <IconButton label="关闭" className={styles.close} onClick={onClose}>
          <Icon type="close" size={18} />
        </IconButton>
      )}
    </header>
  )
}
