import { EmptyPlaceholder } from '../../layouts/EmptyPlaceholder'
import { useAppSelector } from '../../state/app-hooks'
import { selectCurrentFirstChannel } from '../../state/channel/first-channels'

/** A first-level channel without a sub-channel to lead on to. */
export function EmptyChannel() {
  const channel = useAppSelector(selectCurrentFirstChannel)
  return <EmptyPlaceholder tips={`欢迎来到${channel?.name ?? ''}`} />
}
