import { Icon } from '../Icon/Icon'
import styles from './Loading.module.css'

interface LoadingProps {
  content?: string
  /** Darkens the window below. */
  withBg?: boolean
}

/** Covers the whole window while nothing in it can be used. */
export function Loading({ content = '加载中...', withBg = false }: LoadingProps) {
  return (
    <div role="status" className={styles.cover} data-dark={withBg}>
      <div className={styles.notice}>
        <Icon type="loading" size={28} className={styles.icon} />
        {content}
      </div>
    </div>
  )
}
