import { delay } from 'es-toolkit'
import type { SignInData } from '#common/channels/sign-in'
import { getSetting } from '../../../../constants/settings'
import { LatestLoad } from '../../../../services/latest-load'
import { patience } from '../../../../signin/patience'
import { http } from '../../../../webapi/http'

export type ScanState =
  | { step: 'loading' }
  | { step: 'waiting'; url: string }
  /** The phone asks its user to confirm. */
  | { step: 'scanned' }
  | { step: 'expired'; reason?: string }
  | { step: 'signedIn'; data: SignInData }

interface ScanCode {
  code: string
  url: string
  /** Seconds that it is good for. */
  expire?: number
}

interface ScanReply extends SignInData {
  shortToken?: SignInData['short_token']
}

export const QRScanStatus = {
  扫码登录成功: 0,
  客户端还未扫码: -2,
  等待用户扫码: -4,
  已扫码: -5,
} as const

const POLL_INTERVAL = 1500

/** Signs in with a code that the user's phone scans, and tells at every step how far that is. */
export class QRCodeLoginManager {
  #tell: (state: ScanState) => void
  #codes = new LatestLoad()
  #expireAt = 0
  #timerForQRCodeChecker: ReturnType<typeof setTimeout> | undefined

  constructor(tell: (state: ScanState) => void) {
    this.#tell = tell
  }

  async refreshCode(): Promise<void> {
    this.stopWaitingForLogin()
    const isWanted = this.#codes.start()
    this.#tell({ step: 'loading' })
    const { error, data, msg } = await post<ScanCode>('/japi/app/scan/code')
    if (!isWanted()) return
    if (error !== 0 || !data) {
      this.#tell({ step: 'expired', reason: msg || '网络异常，请稍后再试' })
      return
    }
    const { code, url, expire = 0 } = data
    this.#tell({ step: 'waiting', url: getQRCodeUrl(url, code) })
    this.#expireAt = Date.now() + expire * 1000
    this.#checkCodeIsExpired()
    this.#loopToCheckLogin(code, isWanted)
  }

  stopWaitingForLogin(): void {
    this.#codes.end()
    clearTimeout(this.#timerForQRCodeChecker)
  }

  get #isQRCodeExpired() {
    return this.#expireAt <= Date.now()
  }

  /** Second by second: a timer for the whole time would stand still while the computer sleeps. */
  #checkCodeIsExpired() {
    if (this.#isQRCodeExpired) this.#tell({ step: 'expired' })
    else this.#timerForQRCodeChecker = setTimeout(() => this.#checkCodeIsExpired(), 1000)
  }

  async #loopToCheckLogin(code: string, isWanted: () => boolean) {
    let isScanned = false
    while (isWanted()) {
      const pause = delay(POLL_INTERVAL)
      const { error, data } = await post<ScanReply>('/japi/app/scan/auth', { code })
      if (!isWanted()) return
      if (error === QRScanStatus.扫码登录成功 && data) {
        this.stopWaitingForLogin()
        this.#tell({ step: 'signedIn', data: toSignInData(data) })
        return
      }
      // Not before the answer: the user may have confirmed in the last second.
      if (this.#isQRCodeExpired) return
      if (error === QRScanStatus.已扫码) {
        isScanned = true
        this.#tell({ step: 'scanned' })
      }
      // Refused on the phone, which uses the code up.
      if (error === QRScanStatus.客户端还未扫码 && isScanned) {
        this.refreshCode()
        return
      }
      await pause
    }
  }
}

/** A request that fails is an answer without data. */
async function post<Data>(path: string, fields?: object) {
  try {
    return await http.post<Data>(
      path,
      { biz_type: hostChannel.environment.config.LOGIN_BIZ_TYPE, ...fields },
      { baseURL: getSetting('PASSPORT_HOST'), options: patience },
    )
  } catch (error) {
    console.warn(path, error)
    return { error: -100, msg: '', data: null }
  }
}

function getQRCodeUrl(url: string, code: string): string {
  const link = new URL(url, getSetting('PASSPORT_HOST'))
  link.searchParams.set('scan_code', code)
  return link.href
}

const toSignInData = ({ short_token, shortToken = {}, long_token, jwt_token }: ScanReply) => ({
  short_token: short_token ?? shortToken,
  long_token,
  jwt_token,
  nickname: '',
})
