import { useRef } from 'react'
import * as v from 'valibot'
import { URL_SOURCE } from '#common/url-source'
import { RouteService } from '../channels/entering/route-service'
import { useInteractEvents } from '../services/dialog-bus/useInteractEvents'
import { getSingleInstance } from '../services/service-look-up'
import { useAppSelector } from '../store/app-hooks'
import { either, optional } from '../values/foreign'
import { CommonIframeWrapperServices } from '../window/common-iframe-wrapper-services'
import { useFramedPage } from '../window/useFramedPage'
import { ActivityFrameBox } from './ActivityFrameBox'

const WrappedPageMessage = v.variant('type', [
  v.object({ type: v.literal('close') }),
  v.object({
    type: v.literal('toChannel'),
    data: v.object({ fid: either, sid: optional(either) }),
  }),
])

/** Pages of robots close themselves. */
const OF_ROBOT = 'for=robot'

const close = () => getSingleInstance(CommonIframeWrapperServices).closeIframeWrapper()

/** A web page over the window, which may close itself or lead to a room. */
export function CommonIframeWrapper() {
  const { visible, url } = useAppSelector(({ common }) => common.commonIframeWrapperData)
  useInteractEvents(({ type }) => type === 'UNCOVER_ROOM' && close())
  // A frame keeps the freedom that its first page had.
  return visible && url && <WrappedPage key={url} url={url} />
}

function WrappedPage({ url }: { url: string }) {
  const style = useAppSelector(({ common }) => common.commonIframeWrapperData.wrapperStyle)
  const frame = useRef<HTMLIFrameElement>(null)
  useFramedPage(frame, url, WrappedPageMessage, (message) => {
    close()
    if (message.type !== 'toChannel') return
    const { fid, sid } = message.data
    getSingleInstance(RouteService).jumpToChannel(fid, sid, URL_SOURCE.站外分享链接唤起)
  })
  return (
    <ActivityFrameBox
      frame={frame}
      url={url}
      title="iframe"
      style={style ?? undefined}
      hasCloseButton={!url.includes(OF_ROBOT)}
      onClose={close}
    />
  )
}
