import { getSetting } from '../../services/settings'
import { CaptchaFrame } from './captcha-frame'
import {
  type CaptchaHandle,
  defaultInstance,
  type GeeParams,
  type VerifyOptions,
} from './verify-options'

export class GeeTestV4 {
  /** Empty before the first success. */
  #result: GeeParams = {}

  constructor(
    private options: VerifyOptions,
    private geeParams: GeeParams,
  ) {}

  async build(): Promise<CaptchaFrame | undefined> {
    const { geeOptions, success, error, close } = this.options
    if (!geeOptions) return undefined
    const script = getSetting('CAPTCHA_V4_SCRIPT_URL')
    const widget = new CaptchaFrame(
      { version: 'v4', script, options: { ...geeOptions, width: '300px', ...this.geeParams } },
      {
        success: () => {
          this.#result = this.#withChallenge(widget.result)
          success(this.#result)
        },
        error,
        close,
      },
    )
    return widget.whenBuilt()
  }

  async create(): Promise<CaptchaHandle> {
    const { otherFunctions, geeInitParams } = this.options
    const widget = await this.build()
    if (!widget) {
      if (getSetting('DEBUG')) console.log('极验V4初始化失败，请检查参数')
      otherFunctions.catch()
      return defaultInstance
    }
    otherFunctions.init()
    const show = () => widget.show()
    if (geeInitParams.isAutoShow) show()
    return {
      show,
      refresh() {
        widget.reset()
        otherFunctions.refresh()
        if (geeInitParams.isAutoShow) show()
      },
      getGeeResult: () => this.#result,
      destroy() {
        widget.destroy()
        otherFunctions.destroy()
      },
    }
  }

  #withChallenge(result: unknown): GeeParams {
    const { code_data } = this.geeParams
    const geetest_challenge = String((result as { challenge?: unknown } | undefined)?.challenge)
    return { ...this.geeParams, code_data: { gt_version: 'v4', ...code_data, geetest_challenge } }
  }
}
