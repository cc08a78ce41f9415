import { useEffect } from 'react'
import { Outlet, useParams } from 'react-router'
import { isChannelId } from '../channels/channel-ids'
import { LeftAside } from '../side-bar/LeftAside'
import styles from './MainLayout.module.css'
import { useRouteActions } from './route-actions'

export function MainLayout() {
  // Not from the store, which knows the next channel before its route is drawn.
  const isInChannel = isChannelId(useParams().firstChannelId)
  useRouteActions()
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
