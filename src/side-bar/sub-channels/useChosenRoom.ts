import { useEffect, useState } from 'react'
import { useCurrentVisitChannelID } from '../../channels/visit/current-visit'
import { RoomClicks } from './room-clicks'

/** The open room, and the one that looks chosen: it may have been pressed just now. */
export function useChosenRoom() {
  const secondChannelId = useCurrentVisitChannelID('secondChannelId')
  const [pressed, setPressed] = useState<number>()
  const [clicks] = useState(() => new RoomClicks(setPressed))
  // biome-ignore lint/correctness/useExhaustiveDependencies: what opens now was chosen last
  useEffect(() => setPressed(undefined), [secondChannelId])
  useEffect(() => () => clicks.end(), [clicks])
  return { open: secondChannelId, chosen: pressed ?? secondChannelId, clicks }
}
