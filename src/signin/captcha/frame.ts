import type { CaptchaNews, CaptchaOrder, CaptchaStart } from './frame-messages'
import type { GeetestWidget, SenseWidget } from './widgets'

// The whole of the captcha's document: the vendor's script runs beside this and nothing else.

type Tell = (event: CaptchaNews['event'], value?: unknown) => void
type Orders = Record<CaptchaOrder, () => void>

const PLACE = '#captcha'

const builders = { v3: buildGeetest, v4: buildSense }

addEventListener('message', async ({ source, data, ports: [port] }) => {
  if (source !== parent || !port) return
  const { version, script, options } = data as CaptchaStart
  const tell: Tell = (event, value) => port.postMessage({ event, value } satisfies CaptchaNews)
  try {
    await load(script)
    const orders = await builders[version](options, tell)
    port.onmessage = (message: MessageEvent<CaptchaOrder>) => orders[message.data]()
  } catch (error) {
    console.warn('The captcha', error)
    tell('missing')
  }
})

function load(address: string): Promise<void> {
  const script = document.createElement('script')
  script.src = address
  return new Promise((resolve, reject) => {
    script.onload = () => resolve()
    script.onerror = () => reject(new Error('Its script does not load'))
    document.head.append(script)
  })
}

async function buildGeetest(options: object, tell: Tell): Promise<Orders> {
  const widget = await new Promise<GeetestWidget>((resolve) => initGeetest(options, resolve))
  tell('built')
  widget.appendTo(PLACE)
  widget.onReady(() => tell('ready'))
  widget.onSuccess(() => tell('success', widget.getValidate()))
  widget.onError(() => tell('error'))
  widget.onClose(() => tell('close'))
  return { show: () => widget.verify(), reset: () => widget.reset() }
}

async function buildSense(options: object, tell: Tell): Promise<Orders> {
  const widget = await new Promise<SenseWidget>((resolve) => initSense(options, resolve))
  tell('built')
  widget
    .onSuccess(({ challenge }) => tell('success', { challenge }))
    .onClose(() => tell('close'))
    .onError(() => tell('error'))
  return { show: () => widget.sense(), reset: () => widget.reset() }
}
