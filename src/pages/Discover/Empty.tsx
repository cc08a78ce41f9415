import type { CSSProperties } from 'react'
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
      <svg className={styles.icon} viewBox="0 0 64 64" aria-hidden="true">
        <path d="M8 36 16 16h32l8 20v14a4 4 0 0 1-4 4H12a4 4 0 0 1-4-4z" />
        <path d="M8 36h14c0 6 4 9 10 9s10-3 10-9h14" />
      </svg>
      {text}
    </div>
  )
}
