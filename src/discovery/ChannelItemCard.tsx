import { URL_SOURCE } from '#common/url-source'
import { RouteService } from '../channels/route-service'
import { defaultChannelAvatar, defaultChannelBanner } from '../components/default-pictures'
import { useService } from '../services/service-look-up'
import { LoginService } from '../signin/login-service'
import { formatOnline } from '../text/counts'
import styles from './Discover.module.css'
import { useDiscoverChannelDetailById } from './discover'

export function ChannelItemCard({ id }: { id: number }) {
  const channel = useDiscoverChannelDetailById(id)
  const loginService = useService(LoginService)
  const routeService = useService(RouteService)

  if (!channel) return null

  async function open() {
    const isSignedIn = (await loginService.check()) || (await loginService.showLogin())
    if (isSignedIn) routeService.jumpFirstChannel(id, URL_SOURCE.发现页频道卡片)
  }

  return (
    <li>
      <button type="button" className={styles.card} onClick={open}>
        <img src={channel.cardBgImage || defaultChannelBanner} alt="" className={styles.banner} />
        <img src={channel.headUrl || defaultChannelAvatar} alt="" className={styles.avatar} />
        <b className={styles.name}>{channel.firstChannelName || '--'}</b>
        <span className={styles.message}>{channel.recommendMsg}</span>
        <span className={styles.count}>
          {formatOnline(channel.joinNum ?? 0)}人{channel.isJoin === 1 && ' · 已加入'}
        </span>
      </button>
    </li>
  )
}
