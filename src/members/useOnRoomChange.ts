import { useEffect, useEffectEvent } from 'react'
import { useCurrentVisitChannelID } from '../channels/visit/current-visit'

/** What belongs to a room goes with it. */
export function useOnRoomChange(task: () => void) {
  const { firstChannelId, secondChannelId } = useCurrentVisitChannelID()
  const tell = useEffectEvent(task)
  // biome-ignore lint/correctness/useExhaustiveDependencies: for each room anew
  useEffect(() => () => tell(), [firstChannelId, secondChannelId])
}
