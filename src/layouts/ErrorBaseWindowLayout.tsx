import { useEffect } from 'react'
import { useRouteError } from 'react-router'
import { defaultLogger } from '../log/page-log'
import { BaseFrame } from './BaseWindowLayout'
import styles from './ErrorBaseWindowLayout.module.css'

/** The window after a failure while drawing. */
export function ErrorBaseWindowLayout() {
  const error = useRouteError()
  useEffect(() => defaultLogger.error('error', error), [error])

  return (
    <BaseFrame>
      <pre className={styles.stack}>{error instanceof Error ? error.stack : String(error)}</pre>
    </BaseFrame>
  )
}
