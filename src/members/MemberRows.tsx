import { Empty } from '../components/Empty/Empty'
import { RowList } from '../components/RowList/RowList'
import { Spinner } from '../components/Spinner/Spinner'
import { useWhenSeen } from '../components/useWhenSeen'
import { useAppSelector } from '../store/app-hooks'
import { reverseEscapeChar } from '../text/entities'
import styles from './MemberList.module.css'
import { MemberListItem } from './MemberListItem'
import { MORE } from './member-list-services'
import { selectMemberRows } from './member-rows'

const HEADER_HEIGHT = 32
const ROW_HEIGHT = 44

/** Stands there until the first members have come. */
export const WaitingRows = () => (
  <div className={styles.waiting}>
    <Spinner />
  </div>
)

interface MemberRowsProps {
  firstChannelId: number
  secondChannelId: number
  searchWord: string
  /** Missing while a failed load is being repeated. */
  loadNext: (() => void) | undefined
}

export function MemberRows({ searchWord, loadNext, ...room }: MemberRowsProps) {
  const rows = useAppSelector(selectMemberRows)
  const loading = useAppSelector(({ memberListStore }) => memberListStore.loading)
  const hasMore = useAppSelector(
    ({ memberListStore }) => memberListStore.loadingMoreStatus === MORE.some,
  )
  const marker = useWhenSeen<HTMLDivElement>(() => loadNext?.(), loadNext && rows)

  if (loading) return <WaitingRows />
  if (rows.length === 0 && !hasMore) return <Empty emptyText="暂无成员" size={96} />
  return (
    <RowList
      rows={rows}
      toKey={({ key }) => key}
      toHeight={({ kind }) => (kind === 'header' ? HEADER_HEIGHT : ROW_HEIGHT)}
      label="成员"
      className={styles.rows ?? ''}
      end={
        hasMore && (
          <div ref={marker} className={styles.more}>
            <Spinner /> 正在加载更多...
          </div>
        )
      }
    >
      {(row, tabIndex, isPassing) =>
        row.kind === 'header' ? (
          <h2 data-main tabIndex={tabIndex} className={styles.header}>
            {reverseEscapeChar(row.name)}
          </h2>
        ) : (
          <MemberListItem
            {...room}
            rowKey={row.key}
            member={row.member}
            section={row.section}
            tabIndex={tabIndex}
            isPassing={isPassing}
            searchWord={searchWord}
          />
        )
      }
    </RowList>
  )
}
