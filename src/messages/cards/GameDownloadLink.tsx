import { Image } from '../../components/Image/Image'
import { notify } from '../../components/ToastHost/notify'
import styles from './Cards.module.css'
import type { CardProps } from './LinkCards'

/** There is room for a few. */
const MOST_TAGS = 20

/** A game, which only phones can play. */
export function GameDownloadLink({ details: { gameIcon, gameName, tags, memo } }: CardProps) {
  const names = String(tags ?? '')
    .split(',', MOST_TAGS)
    .filter(Boolean)
  return (
    <button
      type="button"
      className={styles.small}
      onClick={() => notify('info', '请使用安卓手机下载')}
    >
      <Image src={gameIcon} className={styles.emblem} />
      <span className={styles.text}>
        <b>{gameName}</b>
        <span className={styles.tags}>
          {names.map((name) => (
            <span key={name}>{name}</span>
          ))}
        </span>
        <span className={styles.line}>{memo}</span>
      </span>
      <span className={styles.action}>下载</span>
    </button>
  )
}
