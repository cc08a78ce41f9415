import { useState } from 'react'
import { defaultChannelBanner } from '../../components/default-pictures'
import { Icon } from '../../components/Icon/Icon'
import { Image } from '../../components/Image/Image'
import { getSetting } from '../../services/settings'
import { descaledChar } from '../../text/entities'
import { openLink } from '../../text/links'
import { formatSeconds } from '../../text/times'
import { messageListPort } from '../message-list-port'
import { Brand } from './Brand'
import styles from './Cards.module.css'
import type { CardProps } from './LinkCards'
import { WebView } from './WebView'

const playerOf = (hashId: unknown) =>
  `${getSetting('VIDEO_URL')}/video/videoshare/index?iniframe=true&vid=${encodeURIComponent(String(hashId ?? ''))}&hidestop=1&hideShare=true&hideRecomend=true`

/** A video, which plays in its own page once the user wants it. */
export function VideoLink({ details, ID }: CardProps) {
  const { hashId, isVertical, videoPic, verPic, videoDuration, title, url } = details
  const [isPlaying, setPlaying] = useState(false)
  if (isPlaying) return <WebView url={playerOf(hashId)} width={620} height={402} flag="video" />

  const isTall = Number(isVertical) === 1
  const play = () => {
    setPlaying(true)
    messageListPort.keepNewestInView(ID)
  }
  return (
    <div className={styles.tall}>
      <div className={styles.cover} data-tall={isTall}>
        <Image src={isTall ? verPic : videoPic} defaultSrc={defaultChannelBanner} />
        <button type="button" aria-label="播放视频" className={styles.play} onClick={play}>
          <Icon type="video-play" size={74} />
        </button>
        <span className={styles.duration}>{formatSeconds(videoDuration)}</span>
      </div>
      <button type="button" className={styles.caption} onClick={() => openLink(url)}>
        <span className={styles.title}>{descaledChar(String(title ?? ''))}</span>
        <Brand />
      </button>
    </div>
  )
}
