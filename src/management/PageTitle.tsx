import type { ReactNode } from 'react'
import { Button } from '../components/Button/Button'
import styles from './PageTitle.module.css'

interface PageTitleProps {
  children: ReactNode
  /** Whether there is something to save, and so both buttons. */
  isChanged?: boolean
  isSaving?: boolean
  onReset?: () => void
  onSave?: () => void
}

/** The title of a page in a dialog of management, with what becomes of its changes. */
export function PageTitle({ children, isChanged, isSaving, onReset, onSave }: PageTitleProps) {
  return (
    <header className={styles.header}>
      <h2>{children}</h2>
      {isChanged && (
        <>
          <Button typeColor={0} onClick={onReset}>
            重置
          </Button>
          <Button loading={isSaving ?? false} onClick={onSave}>
            保存
          </Button>
        </>
      )}
    </header>
  )
}
