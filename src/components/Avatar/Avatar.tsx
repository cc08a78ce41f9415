import type { ComponentProps } from 'react'
import { Image } from '../Image/Image'
import { Levels } from '../Levels/Levels'
import styles from './Avatar.module.css'

interface AvatarProps extends Omit<ComponentProps<typeof Image>, 'messageNotify'> {
  /** Whether the user is streaming. */
  isOnline?: boolean
  /** In pixels. */
  size?: number
}

/** A user's round picture. */
export function Avatar({ isOnline = false, size = 32, className = '', ...picture }: AvatarProps) {
  return (
    <span className={`${styles.avatar} ${className}`} style={{ width: size, height: size }}>
      <Image {...picture} className={styles.picture} />
      {isOnline && (
        <span className={styles.live} role="img" aria-label="直播中">
          <Levels />
        </span>
      )}
    </span>
  )
}
