import { type Ref, useEffect, useRef } from 'react'
import { useCurrentVisitChannelID } from '../../channels/entering/current-visit'
import type { MentionChip } from '../editor/content'
import type { MentionTrigger } from '../editor/surface'
import type { Room } from '../input/send-message'
import { At } from './At'
import { Lk } from './Lk'
import styles from './Mentions.module.css'
import type { MentionListHandle } from './useMentionList'

export interface MentionListProps {
  ref: Ref<MentionListHandle>
  room: Room
  search: string
  onPick: (chip: Partial<MentionChip>) => void
  onSend: () => void
  onEnd: () => void
}

interface MentionsProps extends Omit<MentionListProps, 'room' | 'search'> {
  trigger: MentionTrigger
}

const LISTS = { '@': At, '#': Lk }

/** Whom and what the text may name, while it asks for it. */
export function Mentions({ trigger, onEnd, ...list }: MentionsProps) {
  const { firstChannelId, secondChannelId } = useCurrentVisitChannelID()
  const place = useRef<HTMLDivElement>(null)
  const end = useRef(onEnd)
  useEffect(() => {
    const endBeside = ({ target }: PointerEvent) => {
      if (!place.current?.parentElement?.contains(target as Node)) end.current()
    }
    addEventListener('pointerdown', endBeside, true)
    return () => removeEventListener('pointerdown', endBeside, true)
  }, [])
  const List = LISTS[trigger.character]
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: keeps the focus where it is
    <div ref={place} className={styles.place} onMouseDown={(event) => event.preventDefault()}>
      <List
        key={trigger.character}
        room={{ firstChannelId, secondChannelId }}
        search={trigger.search}
        onEnd={onEnd}
        {...list}
      />
    </div>
  )
}
