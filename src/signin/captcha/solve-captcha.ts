import { LatestLoad } from '../../services/latest-load'
import { type GeetestOptions, initGeetestCaptcha } from './init-geetest-captcha'
import type { CaptchaResult, GeetestWidget } from './widgets'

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
    let widget: GeetestWidget | undefined
    const captchas = new LatestLoad()
    const isWanted = captchas.start()
    const settle = (outcome: Outcome) => {
      captchas.end()
      clearTimeout(opening)
      showing.removeEventListener('abort', leave)
      resolve(outcome)
    }
    const giveUp = (outcome: Outcome) => {
      widget?.destroy()
      settle(outcome)
    }
    const leave = () => giveUp('closed')
    const opening = setTimeout(() => giveUp('failed'), LONGEST_OPENING)
    showing.addEventListener('abort', leave)

    initGeetestCaptcha({
      ...captcha,
      product: 'bind',
      width: '300px',
      remUnit: 16,
      autoShow: true,
      isWanted,
      onReady: (opened) => {
        if (!isWanted()) opened.destroy()
        clearTimeout(opening)
      },
      onSuccess: (solved) => settle(solved.getValidate()),
      onError: () => giveUp('failed'),
      onClose: () => settle('closed'),
    }).then((built) => {
      widget = built
      if (!isWanted()) widget?.destroy()
      else if (!widget) settle('failed')
    })
  })
}
