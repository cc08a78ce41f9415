import type { CaptchaResult } from './captcha-result'

/** What a built captcha offers to the page that asked for it. */
export interface CaptchaHandle {
  show(): void
  refresh(): void
  getGeeResult(): CaptchaResult | object
  destroy(): void
}

/** As the platform sends them; `code_data` may hold the vendor's own. */
export interface GeeParams {
  gt_version?: string
  gtVersion?: string
  code_data?: GeeParams
  [field: string]: unknown
}

export interface VerifyOptions {
  geeInitParams: {
    isAutoShow: boolean
    /** Asks the platform first which captcha it wants. */
    isNeedCheck: boolean
    data: GeeParams
  }
  xhrParams: { url: string; data: object; type: string; options: object }
  /** The vendor's. */
  geeOptions: Record<string, unknown>
  success(result: object): void
  error(error?: unknown): void
  close(): void
  otherFunctions: Record<'init' | 'catch' | 'refresh' | 'destroy', () => void>
}

const nothing = () => {}

export const config: VerifyOptions = {
  geeInitParams: { isAutoShow: false, isNeedCheck: true, data: {} },
  xhrParams: { url: '', data: {}, type: 'get', options: {} },
  geeOptions: {
    id: '',
    lang: 'zh-cn',
    product: 'custom',
    width: '100%',
    area: undefined,
    next_width: '260px',
    bg_color: 'transparent',
  },
  success: nothing,
  error: nothing,
  close: nothing,
  otherFunctions: { init: nothing, catch: nothing, refresh: nothing, destroy: nothing },
}

/** Stands in where no captcha could be built. */
export const defaultInstance: CaptchaHandle = {
  show: nothing,
  refresh: nothing,
  getGeeResult: () => ({}),
  destroy: nothing,
}
