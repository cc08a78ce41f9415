import { useCallback, useEffect, useState } from 'react'
import { isChannelId } from '#common/channel-ids'
import { CommonServices } from '../channels/common-services'
import { useCheckIsLv1Visitor } from '../channels/me/membership'
import { useSecondChannelInfoByID } from '../channels/rooms/sub-channels'
import { useCurrentVisitChannelID } from '../channels/visit/current-visit'
import { ChannelNameInput } from '../components/ChannelNameInput/ChannelNameInput'
import { Icon } from '../components/Icon/Icon'
import { useService } from '../services/service-look-up'
import { useAppSelector } from '../store/app-hooks'
import { useRetries } from '../timing/useRetries'
import styles from './MemberList.module.css'
import { MemberRows, WaitingRows } from './MemberRows'
import { MemberListServices } from './member-list-services'

const TYPING_PAUSE = 100

interface MemberListProps {
  /** 1 beside a voice room. */
  pcAudio?: 0 | 1
  showSkeleton?: boolean
}

/** Who belongs to the open room. */
export function MemberList({ pcAudio = 0, showSkeleton = false }: MemberListProps) {
  const isShown = useAppSelector(({ common }) => common.memberList.memberListStatus === 1)
  const { firstChannelId, secondChannelId } = useCurrentVisitChannelID()
  return (
    <aside className={styles.column} data-shown={isShown} aria-label="成员列表">
      {pcAudio === 0 && <CollapseControl isShown={isShown} />}
      {showSkeleton || !isChannelId(secondChannelId) ? (
        <div className={styles.panel} inert={!isShown}>
          <SearchField />
          <WaitingRows />
        </div>
      ) : (
        <MemberListPanel
          key={`${firstChannelId}-${secondChannelId}`}
          {...{ firstChannelId, secondChannelId, pcAudio, isShown }}
        />
      )}
    </aside>
  )
}

interface MemberListPanelProps {
  firstChannelId: number
  secondChannelId: number
  pcAudio: 0 | 1
  isShown: boolean
}

function MemberListPanel({ isShown, ...room }: MemberListPanelProps) {
  const { firstChannelId, secondChannelId, pcAudio } = room
  const members = useService(MemberListServices)
  const [word, setWord] = useState('')
  const peopleInVoice = useSecondChannelInfoByID(secondChannelId)?.onlinePeopleNum
  const changes = pcAudio === 1 ? peopleInVoice : undefined
  const isVisitor = useCheckIsLv1Visitor()
  // Who joins is to be listed. Who is out again may have lost the whole channel.
  const [hasJoined, setJoined] = useState(!isVisitor)
  if (!isVisitor && !hasJoined) setJoined(true)
  const [hasFailed, setFailed] = useState(false)
  const loadNext = useCallback(async () => {
    const hasLoaded = await members.loadNext()
    if (hasLoaded !== undefined) setFailed(!hasLoaded)
  }, [members])
  useRetries(hasFailed, loadNext)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the user joins, and beside a voice room people come and go
  useEffect(() => {
    members.show({ firstChannelId, secondChannelId, pcAudio }, word)
    loadNext()
    return () => members.unsubscribe()
  }, [members, firstChannelId, secondChannelId, pcAudio, word, changes, hasJoined, loadNext])
  return (
    <div className={styles.panel} inert={!isShown}>
      <SearchField onChange={setWord} />
      <MemberRows
        key={word}
        {...{ firstChannelId, secondChannelId }}
        searchWord={word}
        loadNext={hasFailed ? undefined : loadNext}
      />
    </div>
  )
}

const SearchField = ({ onChange }: { onChange?: (word: string) => void }) => (
  <div className={styles.search}>
    <ChannelNameInput
      prefix={<Icon type="search" size={16} />}
      placeholder="搜索昵称"
      debounce={TYPING_PAUSE}
      {...(onChange && { onChange })}
    />
  </div>
)

function CollapseControl({ isShown }: { isShown: boolean }) {
  const common = useService(CommonServices)
  const label = isShown ? '点击收起' : '点击展开'
  return (
    <button
      type="button"
      aria-label={label}
      data-hint={label}
      data-hint-placement={isShown ? 'right' : 'left'}
      aria-expanded={isShown}
      className={styles.collapse}
      onClick={() => common.toggleMemberListStatus()}
    >
      <Icon type={isShown ? 'gt' : 'lt'} size={14} />
    </button>
  )
}
