import { useEffect, useEffectEvent, useRef } from 'react'
import { dot } from '../../analytics/dots'
import { useOpenChannelLoads } from '../../channels/entering/useOpenChannelLoads'
import { useJoinedFirstChannelIds } from '../../channels/me/my-user-data'
import { useCurrentVisitChannelID } from '../../channels/visit/current-visit'
import { RowList } from '../../components/RowList/RowList'
import { Spinner } from '../../components/Spinner/Spinner'
import { FirstChannelItem } from './FirstChannelItem'
import styles from './FirstChannelList.module.css'
import { useChannelPages } from './useChannelPages'
import { useOpenRoomReports } from './useOpenRoomReports'

const ITEM_HEIGHT = 52

/** The user's channels, each with what waits there. */
export function FirstChannelList() {
  const ids = useJoinedFirstChannelIds()
  const firstChannelId = useCurrentVisitChannelID('firstChannelId')
  const { loading, loadMore } = useChannelPages()
  useOpenChannelLoads()
  useOpenRoomReports()
  useExposure(ids, firstChannelId)

  const scroller = useRef<HTMLElement>(null)
  const loadAtEnd = () => {
    const { scrollTop = 0, scrollHeight = 0, clientHeight = 0 } = scroller.current ?? {}
    if (scrollTop + clientHeight >= scrollHeight - ITEM_HEIGHT) loadMore()
  }
  const check = useEffectEvent(loadAtEnd)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a short page leaves the end in view
  useEffect(() => check(), [ids, loading])
  return (
    <RowList
      ref={scroller}
      rows={ids}
      toKey={String}
      toHeight={() => ITEM_HEIGHT}
      label="我的频道"
      className={styles.list ?? ''}
      onScroll={loadAtEnd}
      end={loading === 'more' && <Spinner />}
    >
      {(id, tabIndex) => (
        <FirstChannelItem
          id={Number(id)}
          isOpen={Number(id) === firstChannelId}
          tabIndex={tabIndex}
        />
      )}
    </RowList>
  )
}

/** Each channel is reported once while the list is there. */
function useExposure(ids: (number | string)[], firstChannelId: number) {
  const reported = useRef(new Set<number>())
  useEffect(() => {
    const fresh = ids.map(Number).filter((id) => !reported.current.has(id))
    if (!firstChannelId || fresh.length === 0) return
    for (const id of fresh) reported.current.add(id)
    const ext = { _pinid: firstChannelId, _pinid_list: fresh.join(',') }
    dot.view('200500J0I', ext)
  }, [ids, firstChannelId])
}
