import { getSetting } from '../../services/settings'
import { CaptchaFrame } from './captcha-frame'

type Callback = (widget: CaptchaFrame) => void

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
  api_server?: string
  /** Takes the captcha away, however far it has come. */
  signal?: AbortSignal
  onSuccess?: Callback
  onError?: Callback
  onClose?: Callback
  onReady?: Callback
}

/** Completes with the vendor's widget, or with nothing where none can be shown. */
export async function initGeetestCaptcha(
  options: GeetestOptions,
): Promise<CaptchaFrame | undefined> {
  const { signal, onSuccess, onError, onClose, onReady, ...given } = options
  const vendorOptions = {
    product: 'bind',
    autoShow: true,
    api_server: new URL(getSetting('CAPTCHA_API_URL')).host,
    ...given,
    new_captcha: true,
    https: true,
  }
  const script = getSetting('CAPTCHA_SCRIPT_URL')
  const widget = new CaptchaFrame(
    { version: 'v3', script, options: vendorOptions },
    {
      success: () => onSuccess?.(widget),
      error: () => onError?.(widget),
      close() {
        widget.destroy()
        onClose?.(widget)
      },
      ready() {
        if (vendorOptions.product === 'bind' && vendorOptions.autoShow) widget.show()
        onReady?.(widget)
      },
    },
  )
  signal?.addEventListener('abort', () => widget.destroy())
  return widget.whenBuilt()
}
