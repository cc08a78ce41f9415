import type { ReactNode } from 'react'
import type { Drop } from '../ordering/drops'
import { useMovableRow } from '../ordering/useOrdering'
import styles from './MovableRow.module.css'
import type { SideBarRow } from './rows'
import { toKey } from './rows'

interface MovableRowProps {
  row: SideBarRow
  isEnabled: boolean
  isDragged: boolean
  /** Where the dragged row would land, if it is beside or in this one. */
  drop: Drop['at'] | undefined
  children: ReactNode
}

export function MovableRow({ row, isEnabled, isDragged, drop, children }: MovableRowProps) {
  const element = useMovableRow(row, isEnabled)
  return (
    <div
      ref={element}
      className={styles.row}
      data-key={toKey(row)}
      data-dragged={isDragged}
      data-drop={drop}
    >
      {children}
    </div>
  )
}
