import { useEffect, useEffectEvent, useState } from 'react'
import { channelRequests } from '../../channels/channel-requests'
import { notify } from '../../components/ToastHost/notify'
import { LatestLoad } from '../../services/latest-load'
import { useDebounceFn } from '../../timing/useDebounceFn'

interface Category {
  text: string
  value: number
}

/** Milliseconds without another letter before the servers are asked. */
const PAUSE = 300

/**
 * Categories of live rooms, and how to look for others. After a failure those from before stay.
 * `pinned` stands first until something is looked for.
 */
export function useCategories(pinned?: Category) {
  const [found, setFound] = useState<Category[]>([])
  const [word, setWord] = useState('')
  const [loads] = useState(() => new LatestLoad())

  async function load(c2name: string) {
    const isWanted = loads.start()
    const reply = await channelRequests
      .fetchCateList({ c2name, defaultFirst: 1 })
      .catch(() => undefined)
    if (!isWanted()) return
    setWord(c2name)
    const rows = reply?.data as { cname2: string; cid2: number }[] | undefined
    if (reply?.error !== 0) notify('info', reply?.msg || '网络繁忙')
    else setFound((rows ?? []).map(({ cname2: text, cid2: value }) => ({ text, value })))
  }
  const start = useEffectEvent(load)
  useEffect(() => {
    start('')
    return () => loads.end()
  }, [loads])
  const search = useDebounceFn(load, PAUSE)

  const others = found.filter(({ value }) => value !== pinned?.value)
  return [pinned && !word ? [pinned, ...others] : found, search] as const
}
