import { useEffect } from 'react'
import { useRevalidator } from 'react-router'
import { JoinApply } from '../channels/joining/JoinApply'
import { useIsChannelGone } from '../channels/visit/current-visit'
import { defaultChannelAvatar } from '../components/default-pictures'
import { defaultLogger } from '../log/page-log'
import { BizRouteError } from '../services/route-errors'
import { useRouteFailure } from '../services/route-failure'
import { getSetting } from '../services/settings'
import { useRetries } from '../timing/useRetries'
import styles from './EmptyPlaceholder.module.css'

interface EmptyPlaceholderProps {
  tips?: string
  /** Most places are there before anybody could see that they load. */
  isLoading?: boolean
}

/** Stands where a route has nothing to show, and says why if the route failed. */
export function EmptyPlaceholder({ tips = '加载中...', isLoading = false }: EmptyPlaceholderProps) {
  const failure = useRouteFailure()
  const isGone = useIsChannelGone()
  const { revalidate } = useRevalidator()
  useEffect(() => {
    if (failure) defaultLogger.error('This route failed', failure)
  }, [failure])
  const isMended = failure instanceof BizRouteError ? failure.isMended : undefined
  useRetries(isMended !== undefined, async () => {
    if (await isMended?.()) revalidate()
  })

  return (
    <div className={styles.page}>
      <div className={styles.placeholder} data-loading={isLoading}>
        <img src={defaultChannelAvatar} alt="" className={styles.picture} />
        <p>{isGone ? '频道不存在' : messageOf(failure) || tips}</p>
      </div>
      <JoinApply />
    </div>
  )
}

const isProduction = getSetting('ENV') === 'master'

const messageOf = (failure: unknown) =>
  failure instanceof BizRouteError || (failure instanceof Error && !isProduction)
    ? failure.message
    : ''
