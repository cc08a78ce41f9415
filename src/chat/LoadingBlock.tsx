import styles from './MessageScroller.module.css'

/** Stands at an end of the list beyond which there are more messages. */
export function LoadingBlock({ isLoading }: { isLoading: boolean }) {
  return (
    <div className={styles.block}>
      {isLoading && (
        <div role="status" aria-label="加载中" className={styles.skeleton}>
          <i />
          <i />
        </div>
      )}
    </div>
  )
}
