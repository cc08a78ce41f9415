import { mapValues, pick } from 'es-toolkit'
import { notify } from '../../components/ToastHost/notify'
import { TimServices } from '../../im/tim-services'
import { LatestLoad } from '../../services/latest-load'
import { getSingleInstance } from '../../services/service-look-up'
import { Service } from '../../signin/service-base'
import { CHANNEL_NOTIFY_STORE_CACHE_KEY, NOTIFY_STATE_CONFIG_CACHE_KEY } from '../../store/keys'
import { StorageService } from '../../store/storage-service'
import { keepTrying } from '../../timing/keep-trying'
import { answerIn } from '../../webapi/replies'
import { read } from '../channel-api'
import type { Id } from '../me/multi-user'
import { configSlice } from './channel-config'
import {
  applyRecords,
  type ConfigMaps,
  type NotifyRecord,
  toSubChannelConfigs,
} from './notify-states'

type Records = Record<string, NotifyRecord>

interface NotifyConfig {
  /** Version of the server's last answer for all channels; without it the next load is a full one. */
  opTime?: number
  channelInfos?: Records
}

const THREE_DAYS = 259_200

const {
  clearSecondChannelViewPermitByFirstChannel,
  removeNotEnabledSecondChannelConfig,
  removeSecondChannelByFirstChannelID,
  updateFirstChannelConfig,
  updateSecondChannelConfig,
} = configSlice.actions

/** Which messages the user wants to be told of, by channel. Loads fetch only what has changed. */
export class NotifyConfigService extends Service {
  readonly #storage = getSingleInstance(StorageService)
  readonly #channelLoads = new Map<number, LatestLoad>()
  /** Each reads what the one before has written. */
  #lastWrite: Promise<unknown> = Promise.resolve()
  /** Goes on as long as nobody answers: without switches the user is told of no message. */
  #endRetries: (() => void) | undefined

  /** The records that were applied; nothing where the server refuses. */
  async loadAllNotifyStateConfig(): Promise<{ channelInfos: Records } | undefined> {
    const uid = this.#uid
    const { opTime = 0 } = await this.#readCopy(uid)
    const [reply, [base]] = await Promise.all([
      read<NotifyConfig>('notify/fetchAllConfig', { opTime }),
      this.#storage.getItem<ConfigMaps>(CHANNEL_NOTIFY_STORE_CACHE_KEY + uid, [{}, {}]),
    ])
    if (uid !== this.#uid) return undefined
    const isFirst = !this.#endRetries
    if (!answerIn(reply) && this.currentUid) {
      this.#endRetries ??= keepTrying(() => this.loadAllNotifyStateConfig())
    } else {
      this.#endRetries?.()
      this.#endRetries = undefined
    }
    if (reply?.error !== 0) {
      if (isFirst) notify('error', reply?.msg || '网络繁忙')
      return undefined
    }
    // The copy has what came for single channels meanwhile, and all channels if the pair is gone.
    const { channelInfos = {} } = await this.updateAllConfigToCache(reply.data ?? {})
    if (uid !== this.#uid) return undefined
    const [first, second] = applyRecords(opTime === 0 ? [{}, {}] : base, channelInfos)
    this.updateConfig({ firstChannelConfig: first, secondChannelConfig: second })
    return { channelInfos }
  }

  /** Empty where there is no answer. */
  async updateChannelNotifyStateByFirstChannelID(firstChannelId: number): Promise<NotifyConfig> {
    const uid = this.#uid
    const load = this.#channelLoads.get(firstChannelId) ?? new LatestLoad()
    this.#channelLoads.set(firstChannelId, load)
    const isWanted = load.start()
    const reply = await read<NotifyConfig>('notify/fetchFirstConfig', { firstChannelId })
    const data = reply?.data ?? {}
    const record = data.channelInfos?.[firstChannelId]
    if (!record || !isWanted() || uid !== this.#uid) return data

    const { identityList = [] } = record
    const switches = pick(record, [
      'channelNotifyStatus',
      'lotteryNotifyStatus',
      'identityNotifyStatus',
    ])
    this.dispatch(updateFirstChannelConfig({ [firstChannelId]: { ...switches, identityList } }))
    this.resetSecondChannelViewPermit([firstChannelId])
    getSingleInstance(TimServices).updateChannelMessageCount(firstChannelId)
    const configs = toSubChannelConfigs(firstChannelId, record)
    this.dispatch(
      updateSecondChannelConfig(
        mapValues(configs, (config, id) => ({ ...config, secondChannelId: Number(id) })),
      ),
    )
    // Its version would make the next load skip what has changed in other channels.
    this.#changeCopy((copy) => ({
      ...copy,
      channelInfos: { ...copy.channelInfos, [firstChannelId]: record },
    }))
    return data
  }

  /** The copy as it is then. Without news it stays, and so does the time of its end. */
  updateAllConfigToCache({ opTime, channelInfos }: NotifyConfig): Promise<NotifyConfig> {
    return this.#changeCopy((copy) =>
      channelInfos ? { opTime, channelInfos: { ...copy.channelInfos, ...channelInfos } } : copy,
    )
  }

  updateConfig({
    firstChannelConfig = {},
    secondChannelConfig = {},
  }: {
    firstChannelConfig?: ConfigMaps[0]
    secondChannelConfig?: ConfigMaps[1]
  }): void {
    this.dispatch(updateSecondChannelConfig(secondChannelConfig))
    this.dispatch(updateFirstChannelConfig(firstChannelConfig))
  }

  /** @offered */
  removeSecondChannelByFirstChannelID(firstChannelIds: Id[]): void {
    for (const firstChannelID of firstChannelIds) {
      this.dispatch(removeSecondChannelByFirstChannelID({ firstChannelID }))
    }
  }

  /** Keeps only the listed sub-channels of each first-level channel. */
  removeAllNotEnabledSecondChannelConfigs(enabled: Record<string, Id[]>): void {
    for (const [firstChannelID, enabledSecondConfigIds] of Object.entries(enabled)) {
      this.dispatch(removeNotEnabledSecondChannelConfig({ firstChannelID, enabledSecondConfigIds }))
    }
  }

  resetSecondChannelViewPermit(firstChannelIds: Id[]): void {
    for (const firstChannelID of firstChannelIds) {
      this.dispatch(clearSecondChannelViewPermitByFirstChannel({ firstChannelID }))
    }
  }

  get #uid(): string {
    return String(this.currentUid || 0)
  }

  async #readCopy(uid: string): Promise<NotifyConfig> {
    const [copy] = await this.#storage.getItem<NotifyConfig>(
      NOTIFY_STATE_CONFIG_CACHE_KEY + uid,
      {},
    )
    return copy
  }

  #changeCopy(change: (copy: NotifyConfig) => NotifyConfig): Promise<NotifyConfig> {
    const uid = this.#uid
    const write = this.#lastWrite.then(async () => {
      const copy = await this.#readCopy(uid)
      const changed = change(copy)
      if (changed === copy) return copy
      await this.#storage.setItem(NOTIFY_STATE_CONFIG_CACHE_KEY + uid, changed, THREE_DAYS)
      return changed
    })
    this.#lastWrite = write
    return write
  }
}
