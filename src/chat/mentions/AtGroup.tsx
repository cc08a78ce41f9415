import type { Ref } from 'react'
import { reverseEscapeChar } from '../../text/entities'
import type { Room } from '../input/send-message'
import { MentionList } from './MentionList'
import styles from './Mentions.module.css'
import { type AtIdentityGroup, getAtIdentityGroupList } from './mention-requests'
import { type MentionListHandle, useMentionList } from './useMentionList'

interface AtGroupProps {
  ref: Ref<MentionListHandle>
  room: Room
  onPick: (group: AtIdentityGroup) => void
  onClose: () => void
}

/** The identity groups beside the members. */
export function AtGroup({ ref, room, onPick, onClose }: AtGroupProps) {
  const list = useMentionList<AtIdentityGroup>({
    ref,
    search: '',
    load: () => getAtIdentityGroupList(room),
    onPick,
    onSend: onClose,
    onEnd: onClose,
    onOtherKey({ key }) {
      if (key === 'ArrowLeft') onClose()
      return key === 'ArrowLeft' || key === 'ArrowRight'
    },
  })
  return (
    <div className={styles.beside}>
      <MentionList
        label="提及身份组"
        {...list}
        keyOf={({ identityGroupId }) => identityGroupId}
        draw={({ color, identityGroupName }) => (
          <>
            <i className={styles.color} style={{ background: color }} />
            <span className={styles.name}>{reverseEscapeChar(identityGroupName)}</span>
          </>
        )}
        onPick={onPick}
        onPoint={(_, index) => list.setIndex(index)}
      />
    </div>
  )
}
