import { Image } from '../../components/Image/Image'
import { openLink } from '../../text/links'
import styles from './Cards.module.css'
import type { CardProps } from './LinkCards'

/** A topic that people write about. */
export function TopicLinkCard({ details: { avatar, name, intro, url } }: CardProps) {
  return (
    <button type="button" className={styles.small} onClick={() => openLink(url)}>
      <Image src={avatar} className={styles.emblem} />
      <span className={styles.text}>
        <b>{name || 'Zerva话题'}</b>
        {intro && <span className={styles.line}>{intro}</span>}
      </span>
    </button>
  )
}
