import { getSetting } from '../../services/settings'
import { addElement } from './element'
import { prepareCaptcha } from './scripts'
import type { GeetestWidget } from './widgets'

type Callback = (widget: GeetestWidget, ...values: unknown[]) => void

/** In the vendor's terms. */
export interface GeetestOptions {
  gt: string
  challenge: string
  /** The vendor's service can't be reached, so that the widget has to do without it. */
  offline: boolean
  /** "bind" is a pop-up. */
  product?: string
  width?: string
  remUnit?: number
  /** Opens the pop-up as soon as it is ready. */
  autoShow?: boolean
  /** Asked before it opens, which takes the focus from wherever the user has gone on meanwhile. */
  isWanted?: () => boolean
  api_server?: string
  onSuccess?: Callback
  onError?: Callback
  onClose?: Callback
  onReady?: Callback
}

/** Completes with the vendor's widget, or with nothing where none can be shown. */
export async function initGeetestCaptcha(
  options: GeetestOptions,
): Promise<GeetestWidget | undefined> {
  const { isWanted = () => true, onSuccess, onError, onClose, onReady, ...given } = options
  const vendorOptions = {
    product: 'bind',
    autoShow: true,
    api_server: new URL(getSetting('CAPTCHA_API_URL')).host,
    ...given,
    new_captcha: true,
    https: true,
  }
  try {
    const initGeetest = await prepareCaptcha()
    if (!initGeetest) return undefined
    const widget = await new Promise<GeetestWidget>((resolve) => {
      initGeetest(vendorOptions, resolve)
    })
    const element = addElement()
    widget.appendTo(`#${element.id}`)
    widget.onError((...values) => onError?.(widget, ...values))
    widget.onSuccess((...values) => onSuccess?.(widget, ...values))
    widget.onClose((...values) => {
      widget.destroy()
      element.remove()
      onClose?.(widget, ...values)
    })
    widget.onReady((...values) => {
      const opens = vendorOptions.product === 'bind' && vendorOptions.autoShow
      if (opens && isWanted()) widget.verify()
      onReady?.(widget, ...values)
    })
    return widget
  } catch (error) {
    console.warn('The captcha', error)
    return undefined
  }
}
