import { appNavigate } from '../routes/navigation'
import { Service } from '../services/service-base'
import { isChannelId } from './channel-ids'

type Id = number | string

/** Leads to channels. It lets every entry pass as long as nothing checks them. */
export class RouteService extends Service {
  jumpToChannel(firstChannelId: Id, secondChannelId?: Id, source: Id = '') {
    const path = isChannelId(secondChannelId)
      ? `${firstChannelId}/${secondChannelId}`
      : firstChannelId
    appNavigate(`/channel/${path}?source=${source}`)
  }

  jumpFirstChannel(firstChannelId: Id, source?: Id) {
    this.jumpToChannel(firstChannelId, undefined, source)
  }

  /** Whether there was a sub-channel to lead on to. */
  async jumpDefaultChannel(_firstChannelId: Id): Promise<boolean> {
    return false
  }

  async channelPreloadWhenEnter(
    _firstChannelId: number,
    _secondChannelId: number,
    onReset: () => void,
    _signal: AbortSignal,
  ): Promise<true> {
    onReset()
    return true
  }
}
