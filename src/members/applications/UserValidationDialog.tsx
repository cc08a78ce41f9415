import { useEffect, useEffectEvent, useState } from 'react'
import { dot } from '../../analytics/dots'
import { ChannelServices } from '../../channels/channel-services'
import { Dialog } from '../../components/Dialog/Dialog'
import { Empty } from '../../components/Empty/Empty'
import { Spinner } from '../../components/Spinner/Spinner'
import { useWhenSeen } from '../../components/useWhenSeen'
import { useInteractEvents } from '../../services/dialog-bus/useInteractEvents'
import { useService } from '../../services/service-look-up'
import { AcceptCard } from './AcceptCard'
import { ALL, type JoinApplyRecord, PENDING, type Tab } from './join-applications'
import styles from './UserValidationDialog.module.css'
import { useApplications } from './useApplications'

const REFRESH_DELAY = 500

interface UserValidationDialogProps {
  firstChannelId: number
  onClose: () => void
}

/** Those who want to join a channel. Its managers let them in or don't. */
export default function UserValidationDialog(props: UserValidationDialogProps) {
  const { firstChannelId, onClose } = props
  const channelServices = useService(ChannelServices)
  const [tab, setTab] = useState<Tab>(PENDING)
  const applications = useApplications(firstChannelId, tab)
  const { records, hasMore, hasLoaded, isLoading, hasFailed, pendingCount, loadNext } = applications
  const marker = useWhenSeen<HTMLDivElement>(
    loadNext,
    hasMore && hasLoaded && !isLoading && !hasFailed && records,
  )
  useInteractEvents(({ type }) => type === 'DESTORY_ALL' && onClose())
  useExposure(firstChannelId, pendingCount, hasLoaded)

  function choose(chosen: Tab) {
    const _click_results = chosen === PENDING ? '1' : '2'
    dot.click('200500J0N005', { _pinid: firstChannelId, _click_results })
    setTab(chosen)
  }
  function decide(decision: Partial<JoinApplyRecord>) {
    applications.decide(decision)
    // The server counts anew.
    setTimeout(() => channelServices.getLv1ChannelInfo(firstChannelId, true), REFRESH_DELAY)
  }
  return (
    <Dialog
      open
      title="频道新人验证"
      titleLeft
      width={516}
      dragable
      showFooter={false}
      contentNoPadding
      onClose={onClose}
    >
      <div role="tablist" className={styles.tabs}>
        {([ALL, PENDING] as const).map((each) => (
          <button
            key={each}
            type="button"
            role="tab"
            aria-selected={tab === each}
            onClick={() => choose(each)}
          >
            {each === ALL ? '全部' : `待处理(${pendingCount})`}
          </button>
        ))}
      </div>
      <div role="tabpanel" className={styles.list}>
        {records.map((record) => (
          <AcceptCard
            key={record.applyId}
            {...record}
            firstChannelId={firstChannelId}
            onPassOrReject={decide}
          />
        ))}
        {hasLoaded && !hasMore && records.length === 0 && (
          <Empty
            size={200}
            className={styles.empty ?? ''}
            emptyText={tab === PENDING ? '暂无待处理验证消息' : '暂无验证消息'}
          />
        )}
        {hasMore && (
          <div ref={marker} className={styles.end}>
            <Spinner />
          </div>
        )}
      </div>
    </Dialog>
  )
}

/** Once for each time that it opens. */
function useExposure(_pinid: number, pendingCount: number, hasLoaded: boolean) {
  const [isReported, setReported] = useState(false)
  const report = useEffectEvent(() => {
    if (isReported) return
    setReported(true)
    dot.expose('200500J01012', { _pinid, _r_num: String(pendingCount) })
  })
  useEffect(() => {
    if (hasLoaded) report()
  }, [hasLoaded])
}
