import { type ComponentProps, useEffect, useRef, useState } from 'react'
import { ForeignPicture } from '../../components/ForeignPicture/ForeignPicture'
import styles from './MovingPicture.module.css'
import { useVideoAddress } from './picture-address'

interface MovingPictureProps extends ComponentProps<'img'> {
  src: string
  /** The picture loads below the video, and shows until that has come. */
  isCovered?: boolean
}

/** A picture; a GIF plays as a video where its host makes one, and rests out of view. */
export function MovingPicture({ src, isCovered = false, ...rest }: MovingPictureProps) {
  const video = useVideoAddress(src)
  const [failed, setFailed] = useState<string>()
  const { className, style } = rest
  const picture = (
    <ForeignPicture
      loading="lazy"
      decoding="async"
      draggable={false}
      alt="图片"
      {...rest}
      src={src}
    />
  )
  if (!video || video === failed) return picture
  const moving = (
    <LoopingVideo
      src={video}
      {...(className && { className })}
      {...(style && { style })}
      onError={() => setFailed(video)}
    />
  )
  if (!isCovered) return moving
  return (
    <span className={styles.both}>
      {picture}
      {moving}
    </span>
  )
}

function LoopingVideo({ src, className = '', style, onError }: ComponentProps<'video'>) {
  const element = useRef<HTMLVideoElement>(null)
  useEffect(() => {
    const video = element.current
    if (!video) return
    const observer = new IntersectionObserver(([change]) => {
      if (change?.isIntersecting) video.play().catch(() => {})
      else video.pause()
    })
    observer.observe(video)
    return () => observer.disconnect()
  }, [])
  return (
    <video
      ref={element}
      src={src}
      muted
      loop
      playsInline
      disablePictureInPicture
      className={`${styles.video} ${className}`}
      style={style}
      onLoadedData={({ currentTarget }) => currentTarget.setAttribute('data-loaded', '')}
      onError={onError}
    />
  )
}
