import { Service } from '../services/service-base'
import { commonIframeWrapperData } from './framed-page'

interface Size {
  width: number
  height: number
}

const { showIframe, closeIframe, updateStyle } = commonIframeWrapperData.actions

/** Opens the one web page that the client frames over its content. */
export class CommonIframeWrapperServices extends Service {
  /** Addresses come from messages too: only web pages are framed, never code. */
  openIframeWrapper(url?: string | null, size: Size = { width: 375, height: 650 }): void {
    if (!url || !URL.canParse(url) || !/^https?:$/.test(new URL(url).protocol)) return
    this.dispatch(showIframe({ url }))
    this.dispatch(updateStyle(size))
  }

  closeIframeWrapper(): void {
    this.dispatch(closeIframe())
  }
}
