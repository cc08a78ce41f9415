import { getSetting } from '../../services/settings'
import { loadV4Lib } from './scripts'
import {
  type CaptchaHandle,
  defaultInstance,
  type GeeParams,
  type VerifyOptions,
} from './verify-options'
import type { SenseWidget } from './widgets'

export class GeeTestV4 {
  #library = loadV4Lib()

  constructor(
    private options: VerifyOptions,
    private geeParams: GeeParams,
  ) {}

  async build(): Promise<SenseWidget | undefined> {
    const { geeOptions } = this.options
    const initSense = geeOptions && (await this.#library)
    if (!initSense) return undefined
    const vendorOptions = { ...geeOptions, width: '300px', ...this.geeParams }
    return new Promise((resolve) => {
      initSense(vendorOptions, resolve)
    })
  }

  async create(): Promise<CaptchaHandle> {
    const { otherFunctions, geeInitParams, success, close, error } = this.options
    const widget = await this.build()
    if (!widget) {
      if (getSetting('DEBUG')) console.log('极验V4初始化失败，请检查参数')
      otherFunctions.catch()
      return defaultInstance
    }
    otherFunctions.init()
    let result = {}
    const show = () => widget.sense()
    widget
      .onSuccess(({ challenge }) => {
        result = this.#withChallenge(challenge)
        success(result)
      })
      .onClose(close)
      .onError(error)
    if (geeInitParams.isAutoShow) show()
    return {
      show,
      refresh() {
        widget.reset()
        otherFunctions.refresh()
        if (geeInitParams.isAutoShow) show()
      },
      getGeeResult: () => result,
      destroy() {
        widget.destroy()
        otherFunctions.destroy()
      },
    }
  }

  #withChallenge(geetest_challenge: string): GeeParams {
    const { code_data } = this.geeParams
    return { ...this.geeParams, code_data: { gt_version: 'v4', ...code_data, geetest_challenge } }
  }
}
