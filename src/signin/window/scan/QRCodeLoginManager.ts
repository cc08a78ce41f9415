import { delay, isPlainObject } from 'es-toolkit'
import type { SignInData } from '#common/ipc/sign-in'
import { LatestLoad } from '../../../services/latest-load'
import { getSetting } from '../../../services/settings'
import { http } from '../../../webapi/http'
import { patience } from '../../../webapi/patience'

interface QRCodeInfo {
  code: string
  /** What the phone reads. */
  url: string
  /** In milliseconds. */
  expireAt: number
}

export type ScanState =
  | { step: 'loading' }
  | { step: 'waiting'; qrCodeInfo: QRCodeInfo }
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

/** The first token comes under either name. */
interface ScanReply extends Omit<SignInData, 'short_token'> {
  short_token?: SignInData['short_token']
  shortToken?: SignInData['short_token']
}

export const QRScanStatus = {
  扫码登录成功: 0,
  客户端还未扫码: -2,
  等待用户扫码: -4,
  已扫码: -5,
} as const

const POLL_INTERVAL = 1500
const NETWORK_FAILURE = '网络异常，请稍后再试'

/** Signs in with a code that the user's phone scans, and tells at every step how far that is. */
export class QRCodeLoginManager {
  #tell: (state: ScanState) => void
  #codes = new LatestLoad()
  #timerForQRCodeChecker: ReturnType<typeof setTimeout> | undefined
  /** The code before this one was never waited for. */
  #wasRefusedAtOnce = false

  constructor(tell: (state: ScanState) => void) {
    this.#tell = tell
  }

  async refreshCode(): Promise<void> {
    this.stopWaitingForLogin()
    const isWaitingForLogin = this.#codes.start()
    this.#tell({ step: 'loading' })
    const { error, data, msg } = await post<ScanCode>('/japi/app/scan/code')
    if (!isWaitingForLogin()) return
    if (error !== 0 || !data) {
      this.#tell({ step: 'expired', reason: msg || NETWORK_FAILURE })
      return
    }
    const { code, url, expire = 0 } = data
    const expireAt = Date.now() + expire * 1000
    const qrCodeInfo = { code, url: getQRCodeUrl(url, code), expireAt }
    this.#tell({ step: 'waiting', qrCodeInfo })
    this.#checkCodeIsExpired(qrCodeInfo)
    this.#loopToCheckLogin(qrCodeInfo, isWaitingForLogin)
  }

  stopWaitingForLogin(): void {
    this.#codes.end()
    clearTimeout(this.#timerForQRCodeChecker)
  }

  /** Second by second: a timer for the whole time would stand still while the computer sleeps. */
  #checkCodeIsExpired(qrCodeInfo: QRCodeInfo) {
    if (isQRCodeExpired(qrCodeInfo)) this.#tell({ step: 'expired' })
    else this.#timerForQRCodeChecker = setTimeout(() => this.#checkCodeIsExpired(qrCodeInfo), 1000)
  }

  async #loopToCheckLogin(qrCodeInfo: QRCodeInfo, isWaitingForLogin: () => boolean) {
    let wasWaitedFor = false
    while (isWaitingForLogin()) {
      const pause = delay(POLL_INTERVAL)
      const { code } = qrCodeInfo
      const { error, data } = await post<ScanReply>('/japi/app/scan/auth', { code })
      if (!isWaitingForLogin()) return
      if (error === QRScanStatus.扫码登录成功) {
        this.stopWaitingForLogin()
        const signInData = data && toSignInData(data)
        if (signInData) this.#tell({ step: 'signedIn', data: signInData })
        else this.#tell({ step: 'expired', reason: NETWORK_FAILURE })
        return
      }
      // Not before the answer: the user may have confirmed in the last second.
      if (isQRCodeExpired(qrCodeInfo)) return
      if (error === QRScanStatus.已扫码) this.#tell({ step: 'scanned' })
      if (error === QRScanStatus.已扫码 || error === QRScanStatus.等待用户扫码) wasWaitedFor = true
      // Refused on the phone, which uses the code up. Where every new code is answered like this,
      // the second one stays: nobody could scan codes that change with every poll.
      if (error === QRScanStatus.客户端还未扫码 && (wasWaitedFor || !this.#wasRefusedAtOnce)) {
        this.#wasRefusedAtOnce = !wasWaitedFor
        this.refreshCode()
        return
      }
      await pause
    }
  }
}

const isQRCodeExpired = ({ expireAt }: QRCodeInfo) => expireAt <= Date.now()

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

/** Nothing where the reply doesn't say who is signed in. */
const toSignInData = ({ shortToken, short_token = shortToken, ...reply }: ScanReply) =>
  isPlainObject(short_token) && {
    short_token,
    long_token: reply.long_token,
    jwt_token: reply.jwt_token,
    nickname: '',
  }
