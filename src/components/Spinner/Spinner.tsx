import styles from './Spinner.module.css'

/** Four dots turning together, as wide as the text around them is high. */
export function Spinner({ label = '加载中' }: { label?: string }) {
  return (
    <span role="status" aria-label={label} className={styles.spinner}>
      <i />
      <i />
      <i />
      <i />
    </span>
  )
}
