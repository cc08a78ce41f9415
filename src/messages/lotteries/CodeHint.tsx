import Tooltip from '@mui/material/Tooltip'
import type { ReactNode } from 'react'
import { Icon } from '../../components/Icon/Icon'
import styles from './Lottery.module.css'

/** What is to be said of activation codes. The pointer may go into it, to copy one. */
export const CodeHint = ({ children }: { children: ReactNode }) => (
  <Tooltip
    arrow
    placement="top"
    title={children}
    // It takes the focus: the dialog would take it back from the page, and end the selection.
    slotProps={{ tooltip: { tabIndex: -1, className: styles.code } }}
  >
    <button type="button" className={styles.codes}>
      激活码
      <Icon type="arrow-right" size={12} />
    </button>
  </Tooltip>
)
