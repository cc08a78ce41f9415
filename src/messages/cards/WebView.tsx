import { useRef, useState } from 'react'
import * as v from 'valibot'
import { useFramedPage } from '../../window/useFramedPage'
import styles from './Cards.module.css'

interface WebViewProps {
  url: string
  width?: number
  height?: number
  /** The name by which the page and its frame know each other. */
  flag: string
}

/** A page of the platform in a frame. It says when it is ready, and when it wants all the room. */
export function WebView({ url, width = 375, height = 460, flag }: WebViewProps) {
  const [isFull, setFull] = useState(false)
  const Message = v.variant('type', [
    v.object({
      type: v.literal(`ReadyMsg_${flag}`),
      data: v.object({ isLoaded: v.literal(true) }),
    }),
    v.object({ type: v.literal('windowFullchange'), data: v.optional(v.unknown(), true) }),
  ])
  const frame = useRef<HTMLIFrameElement>(null)
  const tell = useFramedPage(frame, url, Message, ({ type, data }) => {
    if (type === 'windowFullchange') setFull(Boolean(data))
    else tell({ type: `$SYS_${flag}`, data: {} })
  })
  return (
    <div className={styles.frame} data-full={isFull} style={isFull ? undefined : { width, height }}>
      <iframe ref={frame} src={url} title="网页" scrolling="no" allow="fullscreen; autoplay" />
    </div>
  )
}
