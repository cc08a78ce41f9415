import { getSetting } from '../../services/settings'
import { CaptchaFrame } from './captcha-frame'
import { toCaptchaResult } from './captcha-result'
import {
  type CaptchaHandle,
  defaultInstance,
  type GeeParams,
  type VerifyOptions,
} from './verify-options'

export class GeeTestV3 {
  constructor(
    private options: VerifyOptions,
    private geeParams: GeeParams,
  ) {}

  async build(): Promise<CaptchaFrame | undefined> {
    const { geeOptions, geeInitParams, success, error, close } = this.options
    if (!geeOptions) return undefined
    const script = getSetting('CAPTCHA_SCRIPT_URL')
    const widget = new CaptchaFrame(
      { version: 'v3', script, options: { ...geeOptions, ...this.geeParams } },
      {
        success: () => success(toCaptchaResult(widget.result)),
        error,
        close,
        ready: () => geeInitParams.isAutoShow && widget.show(),
      },
    )
    return widget.whenBuilt()
  }

  async create(): Promise<CaptchaHandle> {
    const { otherFunctions } = this.options
    const widget = await this.build()
    if (!widget) {
      otherFunctions.catch()
      if (getSetting('DEBUG')) console.log('极验初始化失败，请检查参数')
      return defaultInstance
    }
    otherFunctions.init()
    return {
      show: () => widget.show(),
      refresh() {
        widget.reset()
        otherFunctions.refresh()
      },
      getGeeResult: () => toCaptchaResult(widget.result),
      destroy() {
        widget.destroy()
        otherFunctions.destroy()
      },
    }
  }
}
