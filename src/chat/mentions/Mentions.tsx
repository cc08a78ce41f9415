/*
 * Chooses the list that fits the character being typed: robots for "/", people for "@", otherwise
 * rooms. In a voice room the people are those connected, elsewhere the members. The lists share
 * one set of callbacks, and keys reach whichever is shown through the same `ref`. A press outside
 * the surrounding element ends the mention.
 */
import { type Ref, useEffect, useRef } from 'react'
import { isVoiceType } from '#common/channel-kinds'
import { useSecondChannelInfoByID } from '../../channels/rooms/sub-channels'
import { useCurrentVisitChannelID } from '../../channels/visit/current-visit'
import type { MentionChip } from '../editor/content'
import type { MentionTrigger } from '../editor/surface'
import type { Room } from '../input/send-message'
import type { MentionedRobot } from '../robots/commands'
import { Robots } from '../robots/Robots'
import type { RobotCommand } from '../robots/robots'
import { At } from './At'
import { Lk } from './Lk'
import styles from './Mentions.module.css'
import type { MentionListHandle } from './useMentionList'
import { VoiceAt } from './VoiceAt'

export interface MentionListProps {
  ref: Ref<MentionListHandle>
  room: Room
  search: string
  /**
   * The second argument comes with picks from the member list, where an entry may stand for a
   * robot.
   */
  onPick: (chip: Partial<MentionChip>, robot?: MentionedRobot) => void
  onSend: () => void
  onEnd: () => void
}

interface MentionsProps extends Omit<MentionListProps, 'room' | 'search'> {
  trigger: MentionTrigger
  onCommand: (command?: RobotCommand) => void
}

/** Whom and what the text may name, and what robots can be told, while it asks for it. */
export function Mentions({ trigger, onEnd, onCommand, ...list }: MentionsProps) {
  const { firstChannelId, secondChannelId } = useCurrentVisitChannelID()
  const place = useRef<HTMLDivElement>(null)
  const end = useRef(onEnd)
  useEffect(() => {
    const endBeside = ({ target }: PointerEvent) => {
      // The parent is the bound, not this element, so a press on whatever shares the parent leaves
      // the list open.
      if (!place.current?.parentElement?.contains(target as Node)) end.current()
    }
    // Listens in the capture phase, so a handler further down that stops the event can't keep the
    // list open. The removal must pass the same flag, or the listener would stay.
    addEventListener('pointerdown', endBeside, true)
    return () => removeEventListener('pointerdown', endBeside, true)
  }, [])
  const room = { firstChannelId, secondChannelId }
  const type = useSecondChannelInfoByID(secondChannelId)?.secondChannelType
  const People = isVoiceType(type) ? VoiceAt : At
  // Reached for "/" as well, where the result goes unused because `Robots` is drawn instead.
  const List = trigger.character === '@' ? People : Lk
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: keeps the focus where it is
    <div ref={place} className={styles.place} onMouseDown={(event) => event.preventDefault()}>
      {trigger.character === '/' ? (
        <Robots ref={list.ref} {...{ room, onCommand, onEnd }} robot={trigger.robot} />
      ) : (
        <List key={trigger.character} room={room} search={trigger.search} onEnd={onEnd} {...list} />
      )}
    </div>
  )
}
