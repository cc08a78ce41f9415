import type { ReactNode } from 'react'
import { Icon } from '../Icon/Icon'
import styles from './Empty.module.css'

interface EmptyProps {
  emptyText?: string
  /** Width of the whole and size of its picture, in pixels. */
  size?: number
  icon?: ReactNode
  className?: string
}

/** Stands where a list has nothing to show. */
export function Empty({ emptyText = '暂无内容', size = 136, icon, className = '' }: EmptyProps) {
  return (
    <div className={`${styles.empty} ${className}`}>
      {icon ?? <Icon type="empty" size={size} />}
      {emptyText}
    </div>
  )
}
