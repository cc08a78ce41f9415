import { useEffect, useRef, useState } from 'react'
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
  const frame = useRef<HTMLIFrameElement>(null)
  const [isFull, setFull] = useState(false)
  useEffect(() => {
    const { origin } = new URL(url)
    const hear = (event: MessageEvent<{ type?: string; data?: { isLoaded?: boolean } } | null>) => {
      const page = frame.current?.contentWindow
      if (!page || event.source !== page || event.origin !== origin) return
      const { type, data } = event.data ?? {}
      if (type === `ReadyMsg_${flag}` && data?.isLoaded) {
        page.postMessage({ type: `$SYS_${flag}`, data: {} }, origin)
      }
      if (type === 'windowFullchange') setFull(data === undefined || Boolean(data))
    }
    window.addEventListener('message', hear)
    return () => window.removeEventListener('message', hear)
  }, [url, flag])
  return (
    <div className={styles.frame} data-full={isFull} style={isFull ? undefined : { width, height }}>
      <iframe ref={frame} src={url} title="网页" scrolling="no" allow="fullscreen; autoplay" />
    </div>
  )
}
