import { defaultChannelBanner } from '../../components/default-pictures'
import { Image } from '../../components/Image/Image'
import { descaledChar } from '../../text/entities'
import { openLink } from '../../text/links'
import styles from './Cards.module.css'
import type { CardProps } from './LinkCards'
import site from './site.svg'

/** Any web page. Its site doesn't learn where it is shown. */
export function CommonCard({ details }: Pick<CardProps, 'details'>) {
  const { picUrl, title, icon, name, url } = details
  return (
    <button type="button" className={styles.page} onClick={() => openLink(url)}>
      <span className={styles.text}>
        <span className={styles.title}>{descaledChar(String(title ?? ''))}</span>
        <span className={styles.site}>
          <Image src={icon} defaultSrc={site} referrerPolicy="no-referrer" />
          {name}
        </span>
      </span>
      {picUrl && (
        <Image
          src={picUrl}
          defaultSrc={defaultChannelBanner}
          referrerPolicy="no-referrer"
          className={styles.preview}
        />
      )}
    </button>
  )
}
