import { type ComponentProps, useEffect, useRef, useState } from 'react'
import styles from './MovingPicture.module.css'
import { useVideoAddress } from './picture-address'

interface MovingPictureProps extends ComponentProps<'img'> {
  src: string
}

/** A picture; a GIF plays as a video where its host makes one, and rests out of view. */
export function MovingPicture({ src, ...picture }: MovingPictureProps) {
  const video = useVideoAddress(src)
  const [failed, setFailed] = useState<string>()
  return video && video !== failed ? (
    <LoopingVideo
      src={video}
      {...(picture.className && { className: picture.className })}
      {...(picture.style && { style: picture.style })}
      onError={() => setFailed(video)}
    />
  ) : (
    <img loading="lazy" decoding="async" draggable={false} alt="图片" {...picture} src={src} />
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
      onError={onError}
    />
  )
}
