/*
 * Renders one tray entry as a list item that is a single button. A click sends the click statistic
 * first and then asks the host to open the channel. Ids stand in as labels where a channel has no
 * name.
 */
import type { TrayListEntry } from '#common/ipc/tray'
import { Badge } from '../../components/Badge/Badge'
import { Image } from '../../components/Image/Image'
import { trayDots } from '../tray-dots'
import styles from './MessageBoxApp.module.css'

/**
 * The cap starts at 100: 99 gives "99" and 100 gives "99+". A missing count shows as "0".
 */
export const formatTotal = (count = 0) => (count > 99 ? '99+' : String(count))

/** One first-level channel with its latest message. */
export function MessageItem({ entry }: { entry: TrayListEntry }) {
  const { fid, sid, type, text, unreadTotal, firstChannelBaseInfo, secondChannelBaseInfo } = entry
  const open = () => {
    trayDots.Point_200500K01001_Click_Dot({
      _com_type: '3',
      _pinid: fid || '0',
      _s_pinid: sid || '0',
      _seq: entry.seqId ?? '',
    })
    // An id that is missing or not a number becomes 0, because NaN || 0 is 0.
    api.tray.openChannel({ fid: Number(fid) || 0, sid: Number(sid) || 0 })
  }
  return (
    <li>
      <button type="button" className={styles.item} onClick={open}>
        <Image src={firstChannelBaseInfo?.headUrl} className={styles.picture} />
        <span className={styles.name}>{firstChannelBaseInfo?.channelName || fid}</span>
        <span className={styles.text}>
          <b data-mention={type > 0}>
            {entry.typeDesc || `[${secondChannelBaseInfo?.channelName || sid}]`}
          </b>
          {text}
        </span>
        <Badge className={styles.badge}>{formatTotal(unreadTotal)}</Badge>
      </button>
    </li>
  )
}
