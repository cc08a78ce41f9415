import { useEffect, useEffectEvent } from 'react'
import { Empty } from '../components/Empty/Empty'
import { Spinner } from '../components/Spinner/Spinner'
import { useWhenSeen } from '../components/useWhenSeen'
import { InteractServices } from '../services/dialog-bus/interact-services'
import { useService } from '../services/service-look-up'
import { useLoginStore } from '../signin/my-user-info'
import { useAppDispatch } from '../store/app-hooks'
import { useRetries } from '../timing/useRetries'
import { ChannelItemCard } from './ChannelItemCard'
import styles from './Discover.module.css'
import { useDiscoverChannelIds, useDiscoverStore } from './discover'
import { discoveryDots } from './discovery-dots'
import { loadMoreDiscoverChannels } from './load-discover-channels'
import { SearchInput } from './SearchInput'

/** Channels worth joining. More of them come as the end of the list comes into view. */
export function Discover() {
  const dispatch = useAppDispatch()
  const bus = useService(InteractServices)
  const uid = String(useLoginStore('uid'))
  const token = useLoginStore('token')
  useEffect(() => {
    discoveryDots.opened()
    bus.emit('DESTORY_ALL')
  }, [bus])
  // biome-ignore lint/correctness/useExhaustiveDependencies: another user is shown another list
  useEffect(() => {
    dispatch(loadMoreDiscoverChannels({ isInit: true }))
  }, [dispatch, uid])

  const ids = useDiscoverChannelIds()
  const { loading, hasMore, searchWords, currentPage, failure } = useDiscoverStore()
  const marker = useWhenSeen<HTMLDivElement>(
    () => dispatch(loadMoreDiscoverChannels()),
    hasMore && !loading && !failure,
  )
  useRetries(failure?.reason === 'network', () => dispatch(loadMoreDiscoverChannels()))
  const onNewToken = useEffectEvent(() => {
    if (failure?.reason === 'signIn') dispatch(loadMoreDiscoverChannels())
  })
  useEffect(() => {
    if (token) onNewToken()
  }, [token])

  useEffect(() => {
    if (searchWords && !loading) discoveryDots.found(searchWords)
  }, [searchWords, loading])

  function search(words: string) {
    if (words) discoveryDots.searched(words)
    dispatch(loadMoreDiscoverChannels({ isInit: true, searchWords: words }))
  }
  const emptyText = failure?.text ?? (searchWords ? '暂无搜索结果' : '暂无频道数据')
  const isOutdated = failure && currentPage === 1 && ids.length > 0
  return (
    <div className={styles.page}>
      <header className={styles.banner}>
        <h1>发现频道</h1>
        <SearchInput key={uid} onSearch={search} />
      </header>
      {isOutdated && <Failure text={failure.text} />}
      <ul className={styles.grid}>
        {ids.map((id, index) => (
          <ChannelItemCard key={id} id={id} searchWords={searchWords} sortIndex={index + 1} />
        ))}
      </ul>
      {ids.length === 0 && (failure || !loading) && <Empty emptyText={emptyText} />}
      <div className={styles.end}>
        {failure && currentPage > 1 && <Failure text={failure.text} />}
        {loading && !failure ? <Spinner /> : <div ref={marker} className={styles.marker} />}
      </div>
    </div>
  )
}

const Failure = ({ text }: { text: string }) => (
  <p role="alert" className={styles.failure}>
    {text}
  </p>
)
