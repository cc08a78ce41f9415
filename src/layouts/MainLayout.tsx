import { useEffect } from 'react'
import { Outlet, useParams } from 'react-router'
import { isChannelId } from '#common/channel-ids'
import { LeftAside } from '../side-bar/LeftAside'
import { loadChannelViews } from './channel-views'
import styles from './MainLayout.module.css'
import { useRouteActions } from './route-actions'

export function MainLayout() {
  // Not from the store, which knows the next channel before its route is drawn.
  const isInChannel = isChannelId(useParams().firstChannelId)
  useRouteActions()
  useChannelViews(isInChannel)
  useEffect(() => {
    performance.mark('layout shown')
    api.renderReady()
  }, [])

  return (
    <div className={styles.layout}>
      <LeftAside mode={isInChannel ? 'default' : 'simple'} />
      <main className={styles.content}>
        <Outlet />
      </main>
    </div>
  )
}

/** Their code comes while a channel is being entered, or before, once the page has nothing to do. */
function useChannelViews(isInChannel: boolean) {
  useEffect(() => {
    if (isInChannel) return void loadChannelViews()
    const waiting = requestIdleCallback(loadChannelViews)
    return () => cancelIdleCallback(waiting)
  }, [isInChannel])
}
