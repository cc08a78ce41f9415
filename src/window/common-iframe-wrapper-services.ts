import { Service } from '../signin/service-base'
import { isWebPage } from '../text/links'
import { commonIframeWrapperData } from './framed-page'

interface Size {
  width: number
  height: number
}

const { showIframe, closeIframe, updateStyle } = commonIframeWrapperData.actions

/** Opens the one web page that the client frames over its content. */
export class CommonIframeWrapperServices extends Service {
  openIframeWrapper(url?: string | null, size: Size = { width: 375, height: 650 }): void {
    if (!url || !isWebPage(url)) return
    this.dispatch(showIframe({ url }))
    this.dispatch(updateStyle(size))
  }

  closeIframeWrapper(): void {
    this.dispatch(closeIframe())
  }
}
