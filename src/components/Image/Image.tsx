import { type ComponentProps, useState } from 'react'
import { defaultChannelAvatar } from '../default-pictures'
import { ForeignPicture } from '../ForeignPicture/ForeignPicture'
import styles from './Image.module.css'
import { type MessageNotify, toBadge } from './message-badge'

interface ImageProps extends Omit<ComponentProps<'img'>, 'src'> {
  src?: string | undefined
  /** Stands in for a picture that is missing or can't be loaded. */
  defaultSrc?: string
  messageNotify?: MessageNotify
  dotClassName?: string
}

/** A picture of a channel, with what waits there. */
export function Image({
  src,
  defaultSrc = defaultChannelAvatar,
  messageNotify,
  dotClassName = '',
  alt = '',
  ...picture
}: ImageProps) {
  const [broken, setBroken] = useState<string>()
  const { kind, text } = toBadge(messageNotify)
  return (
    <>
      <ForeignPicture
        // Another picture's old one would stand there until it has come.
        key={src}
        loading="lazy"
        decoding="async"
        // Dozens of them may stand in one message.
        most={16_000_000}
        referrerPolicy="origin"
        draggable={false}
        {...picture}
        alt={alt}
        src={src && src !== broken ? src : defaultSrc}
        onError={() => setBroken(src)}
      />
      {kind > 0 && (
        <span className={`${styles.badge} ${dotClassName}`} data-kind={kind}>
          {text}
        </span>
      )}
    </>
  )
}
