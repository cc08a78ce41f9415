import type { ReactNode } from 'react'
import { ErrorBoundary } from '../components/ErrorBoundary'
import { BaseWindowContent } from './BaseWindowContent'
import styles from './BaseWindowLayout.module.css'
import { TitleBar } from './TitleBar/TitleBar'
import { WindowControls } from './TitleBar/WindowControls'

/** The frame that every page of the main window stands in. */
export function BaseWindowLayout({ children }: { children: ReactNode }) {
  return (
    <BaseFrame>
      <BaseWindowContent className={styles.body}>{children}</BaseWindowContent>
    </BaseFrame>
  )
}

/** Whatever fails inside, the window can still be moved and closed. */
export function BaseFrame({ children }: { children: ReactNode }) {
  return (
    <div id="page" className={styles.frame}>
      <ErrorBoundary fallback={<PlainTitleBar />}>
        <TitleBar />
      </ErrorBoundary>
      {children}
    </div>
  )
}

/** Moves and closes the window while there is nothing else for a title bar to offer. */
export function PlainTitleBar() {
  return (
    <header className={styles.plainTitleBar}>
      <WindowControls />
    </header>
  )
}
