import type { ReactNode } from 'react'
import { Spinner } from '../Spinner/Spinner'
import styles from './Spin.module.css'

interface SpinProps {
  show?: boolean
  tips?: string
  /** Darkens what it covers. */
  hasBlack?: boolean
  children?: ReactNode
  spinClassName?: string
  tipsClassName?: string
  containerClassName?: string
  /** In place of containerClassName where there is nothing to cover. */
  emptyClassName?: string
}

/** Covers its children while they wait for something. */
export function Spin({
  show = false,
  tips,
  hasBlack = true,
  children,
  spinClassName = '',
  tipsClassName = '',
  containerClassName = '',
  emptyClassName = '',
}: SpinProps) {
  const ownClass = children ? containerClassName : emptyClassName
  return (
    <div className={`${styles.container} ${ownClass}`} aria-busy={show} data-alone={!children}>
      {children}
      {show && (
        <div className={`${styles.cover} ${spinClassName}`} data-dark={hasBlack}>
          <Spinner label={tips} />
          {tips && <span className={`${styles.tips} ${tipsClassName}`}>{tips}</span>}
        </div>
      )}
    </div>
  )
}
