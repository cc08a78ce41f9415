import { useRef } from 'react'
import * as v from 'valibot'
import { URL_SOURCE } from '#common/url-source'
import { isOwnAddress } from '#common/webapi/own-hosts'
import { RouteService } from '../channels/entering/route-service'
import { Icon } from '../components/Icon/Icon'
import { IconButton } from '../components/IconButton/IconButton'
import { useInteractEvents } from '../services/dialog-bus/useInteractEvents'
import { getSingleInstance, useService } from '../services/service-look-up'
import { useAppSelector } from '../store/app-hooks'
import { either, optional } from '../values/foreign'
import { CommonIframeWrapperServices } from '../window/common-iframe-wrapper-services'
import { useFramedPage } from '../window/useFramedPage'
import styles from './CommonIframeWrapper.module.css'

/** Forms have a word of their own for closing. */
const WrappedPageMessage = v.variant('type', [
  v.object({ type: v.picklist(['close', 'CLOSE_PAGE']) }),
  v.object({
    type: v.literal('toChannel'),
    data: v.object({ fid: either, sid: optional(either) }),
  }),
])

/** Pages of robots close themselves. */
const OF_ROBOT = 'for=robot'

/** Pages of others may not hold up the window with questions, save files or lead it elsewhere. */
const FOR_OTHERS = 'allow-scripts allow-same-origin allow-forms allow-popups'

/** A web page over the window, which may close itself or lead to a room. */
export function CommonIframeWrapper() {
  const { visible, url } = useAppSelector(({ common }) => common.commonIframeWrapperData)
  const services = useService(CommonIframeWrapperServices)
  useInteractEvents(({ type, data }) => {
    if (type === 'CLICK_IFRAME_POP') services.openIframeWrapper(data.url)
  })
  // A frame keeps the freedom that its first page had.
  return visible && url && <WrappedPage key={url} url={url} />
}

function WrappedPage({ url }: { url: string }) {
  const style = useAppSelector(({ common }) => common.commonIframeWrapperData.wrapperStyle)
  const close = () => getSingleInstance(CommonIframeWrapperServices).closeIframeWrapper()
  const frame = useRef<HTMLIFrameElement>(null)
  useFramedPage(frame, url, WrappedPageMessage, (message) => {
    close()
    if (message.type !== 'toChannel') return
    const { fid, sid } = message.data
    getSingleInstance(RouteService).jumpToChannel(fid, sid, URL_SOURCE.站外分享链接唤起)
  })
  const isOwn = isOwnAddress(url, hostChannel.environment.config)
  return (
    <div className={styles.cover}>
      <button type="button" className={styles.around} aria-label="返回频道" onClick={close} />
      <div className={styles.box} style={style ?? undefined}>
        <iframe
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
