import type { ChannelBaseInfo } from '#common/ipc/tray'
import { logger } from '../logs/logger'
import { mainHttp } from '../webapi/main-http'

export interface ChannelNames {
  firstChannelBaseInfo?: ChannelBaseInfo
  secondChannelBaseInfo?: ChannelBaseInfo
}

interface ComplexBaseInfo {
  firstChannelName: string
  firstChannelHeadUrl: string
  secondChannelName: string
  secondChannelHeadUrl: string
}

const PATH = '/japi/channel/pc/v3/second/secondChannelComplexBaseInfo'
const PATIENCE = 5000

const firstChannels = new Map<string, ChannelBaseInfo>()
const subChannels = new Map<string, ChannelBaseInfo>()

export function knownNames(fid: string, sid: string): ChannelNames | undefined {
  const firstChannelBaseInfo = firstChannels.get(fid)
  const secondChannelBaseInfo = subChannels.get(sid)
  return firstChannelBaseInfo && secondChannelBaseInfo
    ? { firstChannelBaseInfo, secondChannelBaseInfo }
    : undefined
}

/** Asks the web API for what isn't known yet. Empty where no answer comes in time. */
export async function loadSecondChannelComplexBaseInfo(
  fid: string,
  sid: string,
): Promise<ChannelNames> {
  const known = knownNames(fid, sid)
  if (known) return known
  try {
    const { error, data } = await mainHttp.get<ComplexBaseInfo>(PATH, {
      params: { firstChannelId: fid, secondChannelId: sid },
      options: { distinct: true, timeout: PATIENCE },
    })
    if (error !== 0 || !data) return {}
    const { firstChannelHeadUrl, firstChannelName, secondChannelHeadUrl, secondChannelName } = data
    firstChannels.set(fid, { headUrl: firstChannelHeadUrl, channelName: firstChannelName })
    subChannels.set(sid, { headUrl: secondChannelHeadUrl, channelName: secondChannelName })
    return knownNames(fid, sid) ?? {}
  } catch (error) {
    logger.info('No names for the tray', fid, sid, error)
    return {}
  }
}
