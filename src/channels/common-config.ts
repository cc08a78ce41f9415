import { Service } from '../signin/service-base'
import { http } from '../webapi/http'
import { multiUserSlice } from './me/multi-user'
import { configSlice } from './notify/channel-config'

type StaticConfig = Record<string, unknown>

/** What the server configures for every client. */
export class CommonConfig extends Service {
  /** The whole body of the answer, which has no envelope; nothing where there is none. */
  async getCommonConfig(): Promise<StaticConfig | undefined> {
    const uid = this.currentUid
    const reply = await http.get('/japi/channel/pc/staticConfig/common').catch(() => undefined)
    const config = reply?.originResponse.data as StaticConfig | undefined
    // A refusal comes in an envelope, and is no configuration.
    if (!config || reply?.error !== 0) return undefined
    this.dispatch(configSlice.actions.updateStaticConfig(config))
    this.dispatch(multiUserSlice.actions.updateChannelStaticConfig({ uid, config: { ...config } }))
    return config
  }
}
