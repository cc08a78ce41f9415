import { useEffect, useState } from 'react'
import { useCurrentVisitChannelID } from '../../channels/current-visit'
import { RoomClicks } from './room-clicks'

/** The open room, or the one that was just pressed. */
export function useChosenRoom() {
  const { secondChannelId } = useCurrentVisitChannelID()
  const [pressed, setPressed] = useState<number>()
  const [clicks] = useState(() => new RoomClicks(setPressed))
  // biome-ignore lint/correctness/useExhaustiveDependencies: what opens now was chosen last
  useEffect(() => setPressed(undefined), [secondChannelId])
  useEffect(() => () => clicks.end(), [clicks])
  return { chosen: pressed ?? secondChannelId, clicks }
}
