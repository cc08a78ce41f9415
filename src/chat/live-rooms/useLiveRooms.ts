import { useCallback, useRef, useState } from 'react'
import type { ApiEnvelope } from '#common/webapi/types'
import { channelRequests } from '../../channels/channel-requests'
import { notify } from '../../components/ToastHost/notify'
import { useRetries } from '../../timing/useRetries'

/** A live room of the streaming platform, under the server's own names. */
export interface LiveRoom {
  rid: number
  /** Its picture, title, category, streamer and popularity. */
  rs16?: string
  rn?: string
  c2name?: string
  nn?: string
  ol?: number
  /** Key of the streamer's picture. */
  av?: string
  /** Of type 2 by a company. */
  authInfo?: { type?: number; desc?: string }
  type: number
}

interface RoomPage {
  pgcnt?: number
  rl?: LiveRoom[]
}

const LIVE_ROOM = 1

/** The live rooms that a sub-channel lists. Each page goes on from the one before. */
export function useLiveRooms(secondChannelId: number) {
  const [rooms, setRooms] = useState<LiveRoom[]>([])
  /** The last page that has arrived. */
  const [page, setPage] = useState(0)
  const [maxPage, setMaxPage] = useState(1)
  const [hasFailed, setFailed] = useState(false)
  const isLoading = useRef(false)
  const hasTold = useRef(false)

  const loadNext = useCallback(async () => {
    if (isLoading.current) return
    isLoading.current = true
    const reply = (await channelRequests
      .getRoomListBySubChannelId(secondChannelId, page + 1)
      .catch(() => undefined)) as (ApiEnvelope<RoomPage> & { code?: number }) | undefined
    isLoading.current = false
    const found = reply?.code === 0 ? reply.data : undefined
    setFailed(!found)
    if (!found && !hasTold.current) notify('info', reply?.msg || '网络错误，请稍后再试~')
    hasTold.current = !found
    if (!found) return
    const { pgcnt = 1, rl = [] } = found
    setRooms((held) => [...held, ...rl.filter(({ type }) => type === LIVE_ROOM)])
    setMaxPage(pgcnt || 1)
    setPage(page + 1)
  }, [secondChannelId, page])

  useRetries(hasFailed, loadNext)
  return {
    rooms,
    hasMore: page < maxPage,
    isPaged: maxPage > 1,
    loadNext: hasFailed ? undefined : loadNext,
  }
}
