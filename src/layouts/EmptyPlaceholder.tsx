import { useEffect } from 'react'
import { defaultChannelAvatar } from '../components/default-pictures'
import { defaultLogger } from '../log/page-log'
import { useRouteFailure } from '../routes/AwaitElement'
import { BizRouteError } from '../routes/route-errors'
import { getSetting } from '../services/settings'
import styles from './EmptyPlaceholder.module.css'

/** Stands where a route has nothing to show, and says why if the route failed. */
export function EmptyPlaceholder({ tips = '加载中...' }: { tips?: string }) {
  const failure = useRouteFailure()
  useEffect(() => {
    if (failure) defaultLogger.error('This route failed', failure)
  }, [failure])

  return (
    <div className={styles.placeholder}>
      <img src={defaultChannelAvatar} alt="" className={styles.picture} />
      <p>{messageOf(failure) || tips}</p>
    </div>
  )
}

const isProduction = getSetting('ENV') === 'master'

const messageOf = (failure: unknown) =>
  failure instanceof BizRouteError || (failure instanceof Error && !isProduction)
    ? failure.message
    : ''
