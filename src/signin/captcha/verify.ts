import { toMerged } from 'es-toolkit'
import { notify } from '../../components/ToastHost/notify'
import { GSON } from '../../text/json'
import { GeeTestV3 } from './gee-test-v3'
import { GeeTestV4 } from './gee-test-v4'
import { type CaptchaHandle, config, type GeeParams, type VerifyOptions } from './verify-options'

type GivenOptions = { [Key in keyof VerifyOptions]?: Partial<VerifyOptions[Key]> }

/** Asks the platform which captcha it wants. */
type Request = (
  url: string,
  data: object,
) => Promise<{ error: number | string; msg?: string; data: GeeParams | string }>

const BUILDERS = { v3: GeeTestV3, v4: GeeTestV4 }

/**
 * Shows the captcha that the platform wants, whichever of the vendor's versions that is.
 * @offered
 */
export class Verify {
  readonly options: VerifyOptions
  /** Missing until the captcha is built. */
  verify: CaptchaHandle | undefined

  constructor(
    options: GivenOptions,
    private request: Request,
  ) {
    this.options = toMerged(config, options)
  }

  init(): Promise<void> {
    const { isNeedCheck, data } = this.options.geeInitParams
    return isNeedCheck ? this.getVerifyType() : this.geeBuild(data)
  }

  async getVerifyType(): Promise<void> {
    const { url, data } = this.options.xhrParams
    const reply = await this.request(url, data).catch(() => undefined)
    if (!reply || Number(reply.error) !== 0) {
      notify('error', reply?.msg || '网络错误')
      return
    }
    await this.geeBuild(typeof reply.data === 'string' ? GSON.parse(reply.data) : reply.data)
  }

  async geeBuild(data: GeeParams): Promise<void> {
    const params = data.code_data ?? data
    const { gt_version, gtVersion } = { ...data, ...params }
    const version = gt_version || gtVersion || 'v3'
    if (version !== 'v3' && version !== 'v4') return
    this.verify = await new BUILDERS[version](this.options, params).create()
  }
}
