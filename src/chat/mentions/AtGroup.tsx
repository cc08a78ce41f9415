/*
 * Shows the identity groups in a second list, set beside its row through the `--row` style
 * property. It runs on `useMentionList` with a search that stays empty, so typing starts no new
 * load, and `ref` hands its key handling to `At`, which passes keys on while this list is open.
 */
import { type CSSProperties, type Ref, useEffect } from 'react'
import { reverseEscapeChar } from '../../text/entities'
import type { Room } from '../input/send-message'
import { MentionList } from './MentionList'
import styles from './Mentions.module.css'
import { mentionDots } from './mention-dots'
import { type AtIdentityGroup, getAtIdentityGroupList } from './mention-requests'
import { type MentionListHandle, useMentionList } from './useMentionList'

interface AtGroupProps {
  ref: Ref<MentionListHandle>
  room: Room
  /** That of the entry beside which it opens. */
  row: number
  onPick: (group: AtIdentityGroup) => void
  onClose: () => void
}

/** The identity groups beside the members. */
export function AtGroup({ ref, room, row, onPick, onClose }: AtGroupProps) {
  const { firstChannelId, secondChannelId } = room
  useEffect(() => {
    mentionDots.groupsShown({ firstChannelId, secondChannelId })
  }, [firstChannelId, secondChannelId])
  // Enter can find no group while the list still loads. The hook then calls `onEnd` and `onSend`;
  // both only close this list here, so the text isn't sent.
  const list = useMentionList<AtIdentityGroup>({
    ref,
    search: '',
    load: () => getAtIdentityGroupList(room),
    onPick,
    onSend: onClose,
    onEnd: onClose,
    // Left leads back to the members. Right counts as taken too, though there is nothing further
    // to open.
    onOtherKey({ key }) {
      if (key === 'ArrowLeft') onClose()
      return key === 'ArrowLeft' || key === 'ArrowRight'
    },
  })
  return (
    <div className={styles.beside} style={{ '--row': row } as CSSProperties}>
      <MentionList
        label="提及身份组"
        {...list}
        keyOf={({ identityGroupId }) => identityGroupId}
        draw={({ color, identityGroupName }) => (
          <>
            <i className={styles.color} style={{ backgroundColor: color }} />
            <span className={styles.name}>{reverseEscapeChar(identityGroupName)}</span>
          </>
        )}
        onPick={onPick}
        onPoint={(_, index) => list.setIndex(index)}
      />
    </div>
  )
}
