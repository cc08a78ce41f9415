import { useEffect } from 'react'
import { useNavigate, useRouteError } from 'react-router'
import { Button } from '../components/Button/Button'
import { defaultLogger } from '../log/page-log'
import { BaseFrame } from './BaseWindowLayout'
import styles from './ErrorBaseWindowLayout.module.css'

/** The window after a failure while drawing. */
export function ErrorBaseWindowLayout() {
  const error = useRouteError()
  const navigate = useNavigate()
  useEffect(() => defaultLogger.error('error', error), [error])

  return (
    <BaseFrame>
      <main className={styles.failure}>
        <p role="alert">页面出现错误</p>
        <Button onClick={() => navigate('/channel/discover', { replace: true })}>返回发现页</Button>
        <pre className={styles.stack}>{error instanceof Error ? error.stack : String(error)}</pre>
      </main>
    </BaseFrame>
  )
}
