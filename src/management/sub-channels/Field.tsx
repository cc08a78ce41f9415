import type { ReactNode } from 'react'
import { Icon } from '../../components/Icon/Icon'
import styles from './fields.module.css'

interface FieldProps {
  name: string
  /** Shown when the pointer rests on the sign behind the name. */
  tip?: string
  children: ReactNode
}

/** A part of a form, under its name. */
export const Field = ({ name, tip, children }: FieldProps) => (
  <section className={styles.field} aria-label={name}>
    <h3>
      {name}
      {tip && (
        <span className={styles.tip} data-hint={tip}>
          <Icon type="cir-tip" size={16} />
        </span>
      )}
    </h3>
    {children}
  </section>
)
