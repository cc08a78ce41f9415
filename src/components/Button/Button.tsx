import type { ComponentProps } from 'react'
import { Spinner } from '../Spinner/Spinner'
import styles from './Button.module.css'

const LOOKS = [styles.outlined, styles.primary, styles.grey, styles.danger]

interface ButtonProps extends ComponentProps<'button'> {
  /** 0 outlined, 1 primary, 2 grey, 3 for what takes something away. */
  typeColor?: 0 | 1 | 2 | 3
  /** Shows that work is under way. Clicks still arrive: the caller decides what they mean. */
  loading?: boolean
  borderRadius?: number | string
}

export function Button({
  typeColor = 1,
  loading = false,
  borderRadius,
  className = '',
  style,
  children,
  ...rest
}: ButtonProps) {
  return (
    <button
      type="button"
      aria-busy={loading}
      className={`${styles.button} ${LOOKS[typeColor]} ${className}`}
      style={{ borderRadius, ...style }}
      {...rest}
    >
      <span className={styles.text}>{children}</span>
      {loading && (
        <span className={styles.spinner}>
          <Spinner />
        </span>
      )}
    </button>
  )
}
