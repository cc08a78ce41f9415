import type { ComponentProps } from 'react'
import styles from './IconButton.module.css'

interface IconButtonProps extends Omit<ComponentProps<'button'>, 'title'> {
  /** Read out, and shown when the pointer rests on the button. */
  label: string
}

export const IconButton = ({ label, className = '', ...rest }: IconButtonProps) => (
  <button
    type="button"
    aria-label={label}
    data-hint={label}
    className={`${styles.button} ${className}`}
    {...rest}
  />
)
