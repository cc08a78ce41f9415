import { useEffect, useEffectEvent, useRef } from 'react'
import { URL_SOURCE } from '#common/url-source'
import { isOwnAddress } from '#common/webapi/own-hosts'
import { RouteService } from '../channels/entering/route-service'
import { Icon } from '../components/Icon/Icon'
import { IconButton } from '../components/IconButton/IconButton'
import { useInteractEvents } from '../services/dialog-bus/useInteractEvents'
import { getSingleInstance, useService } from '../services/service-look-up'
import { useAppSelector } from '../store/app-hooks'
import { CommonIframeWrapperServices } from '../window/common-iframe-wrapper-services'
import styles from './CommonIframeWrapper.module.css'

interface FrameMessage {
  type?: string
  data?: { fid?: number; sid?: number }
}

/** What closes a page. Forms have their own word for it. */
const CLOSING = ['close', 'toChannel', 'CLOSE_PAGE']

/** Pages of robots close themselves. */
const OF_ROBOT = 'for=robot'

/** Pages of others may not hold up the window with questions, save files or lead it elsewhere. */
const FOR_OTHERS = 'allow-scripts allow-same-origin allow-forms allow-popups'

/** A web page over the window, which may close itself or lead to a room. */
export function CommonIframeWrapper() {
  const { visible, url, wrapperStyle } = useAppSelector(
    ({ common }) => common.commonIframeWrapperData,
  )
  const services = useService(CommonIframeWrapperServices)
  const frame = useRef<HTMLIFrameElement>(null)

  useInteractEvents(({ type, data }) => {
    if (type === 'CLICK_IFRAME_POP') services.openIframeWrapper(data.url)
  })
  const hear = useEffectEvent(({ source, origin, data }: MessageEvent<FrameMessage | null>) => {
    if (!frame.current || source !== frame.current.contentWindow) return
    if (origin !== new URL(url).origin) return
    if (!CLOSING.includes(data?.type ?? '')) return
    services.closeIframeWrapper()
    if (data?.type === 'toChannel' && data.data?.fid) {
      const { fid, sid } = data.data
      getSingleInstance(RouteService).jumpToChannel(fid, sid, URL_SOURCE.站外分享链接唤起)
    }
  })
  useEffect(() => {
    const listener = (event: MessageEvent) => hear(event)
    window.addEventListener('message', listener)
    return () => window.removeEventListener('message', listener)
  }, [])

  if (!visible || !url) return null
  const isOwn = isOwnAddress(url, hostChannel.environment.config)
  const close = () => services.closeIframeWrapper()
  return (
    <div className={styles.cover}>
      <button type="button" className={styles.around} aria-label="返回频道" onClick={close} />
      <div className={styles.box} style={wrapperStyle ?? undefined}>
        <iframe
          // A frame keeps the freedom that its first page had.
          key={url}
          ref={frame}
          src={url}
          sandbox={isOwn ? undefined : FOR_OTHERS}
          title="iframe"
          scrolling="no"
        />
        {!url.includes(OF_ROBOT) && (
          <IconButton label="关闭" className={styles.close} onClick={close}>
            <Icon type="close" size={16} />
          </IconButton>
        )}
      </div>
    </div>
  )
}
