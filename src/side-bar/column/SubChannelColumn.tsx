import type { ReactNode } from 'react'
import { isChannelId } from '#common/channel-ids'
import { useCurrentVisitChannelID, useIsChannelGone } from '../../channels/visit/current-visit'
import { loadedLater } from '../../components/loaded-later'
import { useService } from '../../services/service-look-up'
import { VoicePeopleServices } from '../../voice/voice-people-services'
import styles from './SubChannelColumn.module.css'

export const OpenChannel = loadedLater(async () => (await import('./OpenChannel')).OpenChannel)

interface SubChannelColumnProps {
  hidden: boolean
  /** Stays below, whichever channel is open. */
  children: ReactNode
}

/** The open channel and its rooms. It stays mounted while it is hidden. */
export function SubChannelColumn({ hidden, children }: SubChannelColumnProps) {
  const firstChannelId = useCurrentVisitChannelID('firstChannelId')
  // It listens from now on.
  useService(VoicePeopleServices)
  const isGone = useIsChannelGone()
  return (
    <aside className={styles.column} aria-label="子频道" hidden={hidden || isGone}>
      {isChannelId(firstChannelId) && !isGone && <OpenChannel firstChannelId={firstChannelId} />}
      {children}
    </aside>
  )
}
