import { URL_SOURCE } from '#common/url-source'
import { RouteService } from '../../channels/entering/route-service'
import { selectCurrentVisitChannelID } from '../../channels/visit/current-visit'
import { Image } from '../../components/Image/Image'
import { notify } from '../../components/ToastHost/notify'
import { getSingleInstance } from '../../services/service-look-up'
import styles from './Cards.module.css'
import type { CardProps } from './LinkCards'

const UNNAMED = 'Zerva频道'

/** An invitation to a channel, or to one of its rooms. */
export function ChannelLinkCard({ details }: CardProps) {
  const { firstChannelId, secondChannelId, headUrl, name, secondChannelName } = details
  const isRoom = Boolean(secondChannelId)
  const go = () => {
    const open = selectCurrentVisitChannelID()
    const isThere =
      open.firstChannelId === Number(firstChannelId) &&
      (!isRoom || open.secondChannelId === Number(secondChannelId))
    const routes = getSingleInstance(RouteService)
    const source = URL_SOURCE.聊天子频道链接解析卡片
    if (isThere) notify('info', '您当前已在频道中')
    else if (!firstChannelId) return
    else if (isRoom) routes.jumpToChannel(firstChannelId, secondChannelId, source)
    else routes.jumpFirstChannel(firstChannelId, source)
  }
  return (
    <button type="button" className={styles.small} onClick={go}>
      <Image src={headUrl} className={styles.emblem} />
      <span className={styles.text}>
        <b>邀你加入：{(isRoom ? secondChannelName : name) || UNNAMED}</b>
        <span className={styles.line}>
          {isRoom ? `来自：${name || UNNAMED}` : `${details.totalFansNum || 0}人已加入`}
        </span>
      </span>
      <span className={styles.action}>去看看</span>
    </button>
  )
}
