import { hasCaptcha } from '#common/captcha-windows'
import { getSetting } from '../../services/settings'

/** The captcha vendor's scripts, each loaded once. A failed load is tried again when next needed. */
const loads = new Map<string, Promise<void>>()

/** Gives the way to the widgets of version 3 in windows that ask for captchas, else nothing. */
export async function prepareCaptcha() {
  return hasCaptcha(hostChannel.environment.window.name) ? loadV3Lib() : undefined
}

export async function loadV3Lib() {
  await load(getSetting('CAPTCHA_SCRIPT_URL'))
  return globalThis.initGeetest
}

export async function loadV4Lib() {
  await load(getSetting('CAPTCHA_V4_SCRIPT_URL'))
  return globalThis.initSense
}

function load(address: string): Promise<void> {
  const known = loads.get(address)
  if (known) return known
  const script = document.createElement('script')
  script.src = address
  const loading = new Promise<void>((resolve) => {
    script.onload = () => resolve()
    script.onerror = () => {
      loads.delete(address)
      script.remove()
      resolve()
    }
  })
  loads.set(address, loading)
  document.head.append(script)
  return loading
}
