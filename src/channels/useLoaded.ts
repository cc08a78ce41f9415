import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { ApiEnvelope } from '#common/webapi/types'
import { notify } from '../components/ToastHost/notify'
import { LatestLoad } from '../services/latest-load'
import { useRetries } from '../timing/useRetries'

/**
 * What a place needs of the channel server from its start on, and a function that loads it anew and
 * gives that too. What fails is told once, with `failure` where the server has no words, and repeated;
 * until then there is what was loaded before, or nothing.
 */
export function useLoaded<Data>(
  load: () => Promise<ApiEnvelope<Data> | undefined>,
  failure = '网络繁忙',
): [data: Data | undefined, reload: () => Promise<Data | undefined>] {
  const [data, setData] = useState<Data>()
  const [hasFailed, setFailed] = useState(false)
  const [loads] = useState(() => new LatestLoad())
  const hasTold = useRef(false)

  const reload = async () => {
    const isWanted = loads.start()
    const reply = await load()
    if (!isWanted()) return undefined
    const hasSucceeded = reply?.error === 0
    setFailed(!hasSucceeded)
    if (!hasSucceeded && !hasTold.current) notify('info', reply?.msg || failure)
    hasTold.current = !hasSucceeded
    if (!hasSucceeded) return undefined
    const loaded = reply?.data ?? undefined
    setData(loaded)
    return loaded
  }
  const start = useEffectEvent(reload)
  useEffect(() => {
    start()
    return () => loads.end()
  }, [loads])
  useRetries(hasFailed, reload)
  return [data, reload]
}
