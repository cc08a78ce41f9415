import { getSetting } from '../../services/settings'
import { addElement } from './element'
import { loadV3Lib } from './scripts'
import {
  type CaptchaHandle,
  defaultInstance,
  type GeeParams,
  type VerifyOptions,
} from './verify-options'
import type { GeetestWidget } from './widgets'

export class GeeTestV3 {
  constructor(
    private options: VerifyOptions,
    private geeParams: GeeParams,
  ) {}

  async build(): Promise<GeetestWidget | undefined> {
    const { geeOptions, geeInitParams, success, error, close } = this.options
    const initGeetest = geeOptions && (await loadV3Lib())
    if (!initGeetest) return undefined
    const vendorOptions = { ...geeOptions, ...this.geeParams }
    const widget = await new Promise<GeetestWidget>((resolve) => {
      initGeetest(vendorOptions, resolve)
    })
    widget.appendTo(`#${vendorOptions.id || addElement().id}`)
    widget.onSuccess(() => success(widget.getValidate()))
    widget.onError(error)
    widget.onClose(close)
    widget.onReady(() => geeInitParams.isAutoShow && widget.verify())
    return widget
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
      show: () => widget.verify(),
      refresh() {
        widget.reset()
        otherFunctions.refresh()
      },
      getGeeResult: () => widget.getValidate(),
      destroy() {
        widget.destroy()
        otherFunctions.destroy()
      },
    }
  }
}
