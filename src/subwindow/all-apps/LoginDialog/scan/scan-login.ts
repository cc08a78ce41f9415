import { delay } from 'es-toolkit'
import type { SignInData } from '#common/channels/sign-in'
import { getSetting } from '../../../../constants/settings'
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

/**
 * Signs in with a code that the user's phone scans. Tells at every turn how far that is, so that it
 * ends where nobody wants to know any more.
 */
export async function* scanLogin(): AsyncGenerator<ScanState> {
  yield { step: 'loading' }
  const { error, data, msg } = await post<ScanCode>('/japi/app/scan/code')
  if (error !== 0 || !data) {
    yield { step: 'expired', reason: msg || '网络异常，请稍后再试' }
    return
  }

  const { code, url, expire = 0 } = data
  const expiresAt = Date.now() + expire * 1000
  let state: ScanState = { step: 'waiting', url: getQRCodeUrl(url, code) }
  yield state
  while (Date.now() < expiresAt) {
    const pause = delay(POLL_INTERVAL)
    const { error, data } = await post<ScanReply>('/japi/app/scan/auth', { code })
    if (error === QRScanStatus.扫码登录成功 && data) {
      yield { step: 'signedIn', data: toSignInData(data) }
      return
    }
    if (error === QRScanStatus.已扫码) state = { step: 'scanned' }
    // Refused on the phone, which uses the code up.
    if (error === QRScanStatus.客户端还未扫码 && state.step === 'scanned') {
      yield* scanLogin()
      return
    }
    yield state
    await pause
    // Ends here where the code was given up meanwhile.
    yield state
  }
  yield { step: 'expired' }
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
