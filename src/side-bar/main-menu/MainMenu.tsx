import { useEffect } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { dot } from '../../analytics/dots'
import { ChannelServices } from '../../channels/channel-services'
import { CommonConfig } from '../../channels/common-config'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { useService } from '../../services/service-look-up'
import { useLoginStore } from '../../signin/my-user-info'
import { sideBarDots } from '../side-bar-dots'
import { CreateChannelButton } from './CreateChannelButton'
import { FirstChannelList } from './FirstChannelList'
import { LoginAvatarItem } from './LoginAvatarItem'
import styles from './MainMenu.module.css'

const DISCOVERY = '/channel/discover'

export function MainMenu() {
  const isSignedIn = Boolean(useLoginStore('token'))
  const navigate = useNavigate()
  const isDiscovering = useLocation().pathname === DISCOVERY
  const channelServices = useService(ChannelServices)
  const commonConfig = useService(CommonConfig)
  useEffect(() => {
    commonConfig.getCommonConfig()
  }, [commonConfig])

  function discover() {
    if (isDiscovering) return
    sideBarDots.Point_200500J0K_Click_Dot()
    dot.click('200500J0O')
    navigate(DISCOVERY, { replace: true })
    channelServices.clearNotInsideChannels()
  }
  return (
    <nav className={styles.menu} aria-label="频道">
      <LoginAvatarItem />
      <IconButton
        label="发现"
        aria-pressed={isDiscovering}
        className={styles.item ?? ''}
        onClick={discover}
      >
        <Icon type="search" size={22} />
      </IconButton>
      <CreateChannelButton className={styles.item} />
      <hr className={styles.line} />
      {isSignedIn && <FirstChannelList />}
    </nav>
  )
}
