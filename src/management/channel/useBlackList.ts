import { uniqBy } from 'es-toolkit'
import { useCallback, useEffect, useRef, useState } from 'react'
import { type BlacklistRecord, channelRequests } from '../../channels/channel-requests'
import { CommonServices } from '../../channels/common-services'
import { notify } from '../../components/ToastHost/notify'
import { LatestLoad } from '../../services/latest-load'
import { useService } from '../../services/service-look-up'
import { useRetries } from '../../timing/useRetries'

const nothing = { rows: [] as BlacklistRecord[], page: 0, pages: 0 }

/** Who may not come back to a channel, page by page; those with the text in their names. */
export function useBlackList(firstChannelId: number, nickname: string) {
  const common = useService(CommonServices)
  const [shown, setShown] = useState(nothing)
  const [state, setState] = useState<'idle' | 'loading' | 'failed'>('loading')
  const [loads] = useState(() => new LatestLoad())
  const asked = useRef(1)
  const hasTold = useRef(false)

  const load = useCallback(
    async (page: number) => {
      const isWanted = loads.start()
      asked.current = page
      setState('loading')
      const search = { firstChannelId, current: page, nickname }
      const reply = await channelRequests.getBlackList(search)
      if (!isWanted()) return
      if (Number(reply?.error) !== 0 || !reply?.data) {
        if (!hasTold.current) notify('info', reply?.msg || '网络繁忙')
        hasTold.current = true
        setState('failed')
        return
      }
      hasTold.current = false
      const { records = [], pages = 0 } = reply.data
      common.updateUserProp(
        records.map(({ hashUid, headUrl, nickname: nick, channelNickname }) => ({
          hashUid,
          avatar: headUrl,
          nick,
          channelNickname,
        })),
      )
      setShown(({ rows }) => ({
        rows: page === 1 ? records : uniqBy([...rows, ...records], ({ hashUid }) => hashUid),
        page,
        pages,
      }))
      setState('idle')
    },
    [common, firstChannelId, loads, nickname],
  )
  useEffect(() => {
    load(1)
    return () => loads.end()
  }, [load, loads])
  useRetries(state === 'failed', () => load(asked.current))

  return {
    rows: shown.rows,
    hasLoaded: shown.page > 0,
    hasMore: shown.page < shown.pages,
    isLoading: state === 'loading',
    loadNext: () => state === 'idle' && load(shown.page + 1),
    reload: () => load(1),
  }
}
