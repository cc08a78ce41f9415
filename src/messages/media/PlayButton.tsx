import type { ComponentProps } from 'react'
import { Icon } from '../../components/Icon/Icon'
import styles from './PlayButton.module.css'

/** Covers a video that hasn't been started. */
export const PlayButton = ({ onClick }: Pick<ComponentProps<'button'>, 'onClick'>) => (
  <button type="button" aria-label="播放视频" className={styles.play} onClick={onClick}>
    <span>
      <Icon type="video-play" size={36} />
    </span>
  </button>
)
