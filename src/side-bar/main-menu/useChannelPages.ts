import { difference } from 'es-toolkit'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { ChannelServices } from '../../channels/channel-services'
import { lv1ChannelPageSize } from '../../channels/limits'
import { selectJoinedFirstChannelIds } from '../../channels/me/my-user-data'
import { NotifyConfigService } from '../../channels/notify/notify-config-service'
import { readPlace } from '../../channels/visit/place'
import { LatestLoad } from '../../services/latest-load'
import { useService } from '../../services/service-look-up'
import { useLoginStore } from '../../signin/my-user-info'
import { getStore } from '../../store/app-store'
import { useRetries } from '../../timing/useRetries'

interface Progress {
  page: number
  total: number
  /** Channels that stood there before, and that no page has named so far: he left them elsewhere. */
  unnamed?: number[]
}

const beginning: Progress = { page: 0, total: Number.POSITIVE_INFINITY }

const readChannels = () => selectJoinedFirstChannelIds(getStore().getState()).map(Number)

/** Loads the user's channels, page by page. A page that could not be had is asked for again. */
export function useChannelPages() {
  const uid = String(useLoginStore('uid'))
  const channelServices = useService(ChannelServices)
  const notifyConfig = useService(NotifyConfigService)
  const [loads] = useState(() => new LatestLoad())
  const progress = useRef(beginning)
  const [loading, setLoading] = useState<'first' | 'more'>()
  const [hasFailed, setFailed] = useState(false)

  async function loadNext() {
    const { page, total, unnamed = readChannels() } = progress.current
    if (page * lv1ChannelPageSize >= total) return
    const isWanted = loads.start()
    setLoading(page === 0 ? 'first' : 'more')
    const open = readPlace().firstChannelId
    const mode = page === 0 ? 'update' : 'push'
    const loaded = await channelServices.getLv1ChannelList(open, mode, page + 1)
    if (!isWanted()) return
    if (loaded) {
      const next = { page: page + 1, total: loaded.total, unnamed: difference(unnamed, loaded.ids) }
      progress.current = next
      // Who joins or leaves a channel between two pages moves others past the second.
      const isSteady = page === 0 || total === next.total
      const isLast = next.page * lv1ChannelPageSize >= next.total
      if (isLast && isSteady) channelServices.takeOffSideBar(next.unnamed)
    }
    setLoading(undefined)
    setFailed(!loaded)
  }

  const loadFirst = useEffectEvent(loadNext)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each user has channels of his own
  useEffect(() => {
    progress.current = beginning
    notifyConfig.loadAllNotifyStateConfig()
    loadFirst()
    return () => loads.end()
  }, [uid, loads, notifyConfig])
  useRetries(hasFailed, loadNext)

  const loadMore = () => {
    if (!loading && !hasFailed && progress.current.page > 0) loadNext()
  }
  return { loading, loadMore }
}
