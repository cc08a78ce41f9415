import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { ChannelServices } from '../../channels/channel-services'
import { readPlace } from '../../channels/entering/place'
import { lv1ChannelPageSize } from '../../channels/limits'
import { NotifyConfigService } from '../../channels/notify/notify-config-service'
import { LatestLoad } from '../../services/latest-load'
import { useService } from '../../services/service-look-up'
import { useLoginStore } from '../../signin/my-user-info'
import { useRetries } from '../../timing/useRetries'

/** Loads the user's channels, page by page. A page that could not be had is asked for again. */
export function useChannelPages() {
  const uid = String(useLoginStore('uid'))
  const channelServices = useService(ChannelServices)
  const notifyConfig = useService(NotifyConfigService)
  const [loads] = useState(() => new LatestLoad())
  const progress = useRef({ page: 0, total: Number.POSITIVE_INFINITY })
  const [loading, setLoading] = useState<'first' | 'more'>()
  const [hasFailed, setFailed] = useState(false)

  async function loadNext() {
    const { page, total } = progress.current
    if (page * lv1ChannelPageSize >= total) return
    const isWanted = loads.start()
    setLoading(page === 0 ? 'first' : 'more')
    const open = readPlace().firstChannelId || ''
    const mode = page === 0 ? 'update' : 'push'
    const loaded = await channelServices.getLv1ChannelList(open, mode, page + 1)
    if (!isWanted()) return
    if (loaded) progress.current = { page: page + 1, total: loaded.total }
    setLoading(undefined)
    setFailed(!loaded)
  }

  const loadFirst = useEffectEvent(loadNext)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each user has channels of his own
  useEffect(() => {
    progress.current = { page: 0, total: Number.POSITIVE_INFINITY }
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
