import { onCaptchaHost } from '#common/captcha-host'
import styles from './captcha-frame.module.css'
import type { CaptchaNews, CaptchaOrder, CaptchaStart } from './frame-messages'

type Listeners = { [Event in Exclude<CaptchaNews['event'], 'built' | 'missing'>]?: () => void }

/** Its local platform, in development, is on this computer. */
const PERMISSIONS = 'local-network; local-network-access; loopback-network'

/** A captcha of the vendor's, in the frame in which its script runs. It is open until it is solved. */
export class CaptchaFrame {
  /** What the vendor's script said of the latest success. */
  result: unknown
  readonly #frame = document.createElement('iframe')
  readonly #port: MessagePort
  readonly #isBuilt: Promise<boolean>
  #focusedBefore: Element | null = null

  constructor(start: CaptchaStart, listeners: Listeners) {
    const { port1, port2 } = new MessageChannel()
    this.#port = port1
    this.#isBuilt = new Promise((resolve) => {
      port1.onmessage = ({ data: { event, value } }: MessageEvent<CaptchaNews>) => {
        if (event === 'built' || event === 'missing') return resolve(event === 'built')
        if (event !== 'ready') this.#hide()
        if (event === 'success') this.result = value
        listeners[event]?.()
      }
    })
    const frame = this.#frame
    frame.className = styles.frame ?? ''
    frame.title = '安全验证'
    frame.allow = PERMISSIONS
    frame.inert = true
    frame.src = onCaptchaHost(new URL('captcha.html', location.href).href)
    frame.onload = () => frame.contentWindow?.postMessage(start, '*', [port2])
    document.body.append(frame)
  }

  /** Completes with itself, or with nothing where the vendor's script gives no widget. */
  async whenBuilt(): Promise<this | undefined> {
    if (await this.#isBuilt) return this
    this.destroy()
    return undefined
  }

  show() {
    this.#focusedBefore = document.activeElement
    this.#frame.inert = false
    this.#frame.focus()
    this.#order('show')
  }

  reset() {
    this.#order('reset')
  }

  destroy() {
    this.#hide()
    this.#port.close()
    this.#frame.remove()
  }

  #order(order: CaptchaOrder) {
    this.#port.postMessage(order)
  }

  #hide() {
    const hadFocus = document.activeElement === this.#frame
    this.#frame.inert = true
    if (hadFocus && this.#focusedBefore instanceof HTMLElement) this.#focusedBefore.focus()
  }
}
