import { IPC_BASE_WINDOW } from '#common/channels/window'
import { LatestLoad } from '../../services/latest-load'
import { type GeetestOptions, initGeetestCaptcha } from './init-geetest-captcha'
import type { CaptchaResult, GeetestWidget } from './widgets'

type Outcome = CaptchaResult | 'failed' | 'closed'

const LONGEST_OPENING = 10_000

/**
 * Asks the user and gives what came of it. A captcha that doesn't appear in time has failed, and
 * one whose window closes is closed.
 */
export function solveCaptcha(
  captcha: Pick<GeetestOptions, 'gt' | 'challenge' | 'offline'>,
): Promise<Outcome> {
  return new Promise((resolve) => {
    let widget: GeetestWidget | undefined
    const captchas = new LatestLoad()
    const isWanted = captchas.start()
    const settle = (outcome: Outcome) => {
      captchas.end()
      clearTimeout(opening)
      stopListening()
      resolve(outcome)
    }
    const giveUp = (outcome: Outcome) => {
      widget?.destroy()
      settle(outcome)
    }
    const opening = setTimeout(() => giveUp('failed'), LONGEST_OPENING)
    const stopListening = hostChannel.on(IPC_BASE_WINDOW.OnCloseOrHide, () => giveUp('closed'))

    initGeetestCaptcha({
      ...captcha,
      product: 'bind',
      width: '300px',
      remUnit: 16,
      autoShow: true,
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
