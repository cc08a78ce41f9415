import { useEffect, useState, useSyncExternalStore } from 'react'
import { useAppSelector } from '../../store/app-hooks'
import { chatMessageService } from '../chat-message-service'

const hasRobots = () => chatMessageService.room.headers.robots.length > 0

/** Whether the empty bar tells how robots are called: drawn by lot, where the room has any. */
export function useRobotHint(): boolean {
  const isPossible = useSyncExternalStore(chatMessageService.subscribeSteps, hasRobots)
  const { slowSpeedModePlaceHolder, slowSpeedLimitTime } = useAppSelector(
    (state) => state.editorStore,
  )
  const [isDrawn, setDrawn] = useState(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change has a draw of its own
  useEffect(() => setDrawn(Math.random() < 0.5), [slowSpeedModePlaceHolder, slowSpeedLimitTime])
  return isPossible && isDrawn
}
