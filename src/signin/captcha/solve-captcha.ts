import { type CaptchaResult, toCaptchaResult } from './captcha-result'
import { type GeetestOptions, initGeetestCaptcha } from './init-geetest-captcha'

type Outcome = CaptchaResult | 'failed' | 'closed'

const LONGEST_OPENING = 10_000

/**
 * Asks the user and gives what came of it. A captcha that doesn't appear in time has failed, and
 * one that outlives the window's showing is closed.
 */
export function solveCaptcha(
  captcha: Pick<GeetestOptions, 'gt' | 'challenge' | 'offline'>,
  showing: AbortSignal,
): Promise<Outcome> {
  return new Promise((resolve) => {
    if (showing.aborted) return resolve('closed')
    const end = new AbortController()
    const settle = (outcome: Outcome) => {
      end.abort()
      clearTimeout(opening)
      resolve(outcome)
    }
    const opening = setTimeout(() => settle('failed'), LONGEST_OPENING)
    showing.addEventListener('abort', () => settle('closed'), { signal: end.signal })

    initGeetestCaptcha({
      ...captcha,
      product: 'bind',
      width: '300px',
      remUnit: 16,
      autoShow: true,
      signal: end.signal,
      // Once it is open, the user has all the time in the world.
      onReady: () => clearTimeout(opening),
      onSuccess: ({ result }) => settle(toCaptchaResult(result)),
      onError: () => settle('failed'),
      onClose: () => settle('closed'),
    }).then((widget) => widget ?? settle('failed'))
  })
}
