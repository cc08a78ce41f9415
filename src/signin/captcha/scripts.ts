import type {} from '#bridge/globals'
import { hasCaptcha } from '#common/captcha-windows'
import { getSetting } from '../../constants/settings'
import type {} from './widgets'

/** The captcha vendor's scripts, each loaded once. A failed load is tried again when next needed. */
const loads = new Map<string, Promise<void>>()

/** Gives the way to the widgets of version 3, or nothing in windows that have no captcha. */
export async function loadV3Lib() {
  if (!hasCaptcha(hostChannel.environment.window.name)) return undefined
  await load(getSetting('CAPTCHA_SCRIPT_URL'))
  return globalThis.initGeetest
}

export async function loadV4Lib() {
  if (!hasCaptcha(hostChannel.environment.window.name)) return undefined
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
