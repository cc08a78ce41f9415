import { useEffect, useRef, useState } from 'react'
import * as v from 'valibot'
import { streamDot } from '../analytics/dots'
import { readPlace } from '../channels/visit/place'
import { useDialogRequest } from '../services/dialog-bus/useDialogRequest'
import { isWebPage } from '../text/links'
import { useFramedPage } from '../window/useFramedPage'
import { ActivityFrameBox } from './ActivityFrameBox'
import { describeRoom } from './lotteries/describe-room'

const Closing = v.object({ type: v.literal('CLOSE_PAGE') })

/** Pages of forms are made for phones, and long. */
const WIDTH = 375
const HIGHEST = 1334

/** A form to write or to fill in. */
export function InfoCollectionIframe() {
  const [url, close] = useDialogRequest(({ type, data }) =>
    type === 'CLICK_IFRAME_POP' && isWebPage(data.url) ? data.url : undefined,
  )
  return url && <Form key={url} url={url} close={close} />
}

function Form({ url, close }: { url: string; close: () => void }) {
  const frame = useRef<HTMLIFrameElement>(null)
  const [height] = useState(() => Math.min(2 * innerHeight, HIGHEST))
  useFramedPage(frame, url, Closing, close)
  useEffect(() => {
    const ext = { ...describeRoom(readPlace()), _act_type: '5', _refer: '1' }
    streamDot.click('11010220200C', ext)
  }, [])
  return (
    <ActivityFrameBox
      frame={frame}
      url={url}
      title="信息收集"
      style={{ width: WIDTH }}
      pageHeight={height}
      hasCloseButton={false}
      onClose={close}
    />
  )
}
