import type { CSSProperties } from 'react'
import { Icon } from '../components/Icon/Icon'
import styles from './Empty.module.css'

interface EmptyProps {
  text?: string
  className?: string
  style?: CSSProperties
}

/** Stands where a list has nothing to show. */
export function Empty({ text = '暂无内容', className = '', style }: EmptyProps) {
  return (
    <div className={`${styles.empty} ${className}`} style={style}>
      <Icon type="empty" size={136} />
      {text}
    </div>
  )
}
