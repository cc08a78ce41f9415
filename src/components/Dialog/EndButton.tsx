import type { ComponentProps } from 'react'
import { Button } from '../Button/Button'
import styles from './Dialog.module.css'

/** What a dialog ends with, or a window that is one. */
export const EndButton = (props: ComponentProps<typeof Button>) => (
  <Button borderRadius={16} {...props} className={`${styles.button} ${props.className ?? ''}`} />
)
