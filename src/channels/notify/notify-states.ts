import { mapValues, omit } from 'es-toolkit'
import type { FirstChannelConfig, SecondChannelConfig } from './channel-config'

/** How a member wants to be told of a first-level channel's messages, as the server keeps it. */
export interface NotifyRecord extends FirstChannelConfig {
  /** By sub-channel: bit 0 is its switch, the bits above say that it is locked. */
  secondChannelStatusMap?: Record<string, number>
}

export type ConfigMaps = [
  firstChannelConfig: Record<string, FirstChannelConfig>,
  secondChannelConfig: Record<string, SecondChannelConfig>,
]

export const toSubChannelConfigs = (
  firstChannelId: number | string,
  { secondChannelStatusMap = {}, identityNotifyStatus }: NotifyRecord,
): Record<string, SecondChannelConfig> =>
  mapValues(secondChannelStatusMap, (status) => ({
    notifyStatus: status & 1,
    lockStatus: status >> 1,
    identityNotifyStatus: identityNotifyStatus ?? 0,
    parentChannelID: Number(firstChannelId),
  }))

/** Lays the records over what was known before. */
export function applyRecords(
  [firstChannels, subChannels]: ConfigMaps,
  records: Record<string, NotifyRecord>,
): ConfigMaps {
  const first = { ...firstChannels }
  const second = { ...subChannels }
  for (const [id, record] of Object.entries(records)) {
    first[id] = { ...first[id], ...omit(record, ['secondChannelStatusMap']) }
    for (const [sid, config] of Object.entries(toSubChannelConfigs(id, record))) {
      second[sid] = { ...second[sid], ...config }
    }
  }
  return [first, second]
}
