import { useEffect } from 'react'
import { Outlet } from 'react-router'
import { isChannelId } from '../constants/channel-ids'
import { useCommonData } from '../state/common/common-data'
import { LeftAside } from './LeftAside/LeftAside'
import styles from './MainLayout.module.css'
import { useRouteActions } from './route-actions'

export function MainLayout() {
  const isInChannel = isChannelId(useCommonData('routeFirstChannelId'))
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
