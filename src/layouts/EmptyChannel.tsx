import { selectCurrentFirstChannel } from '../channels/first-channels'
import { useDiscoverChannelDetailById } from '../discovery/discover'
import { useAppSelector } from '../store/app-hooks'
import { EmptyPlaceholder } from './EmptyPlaceholder'

/** A first-level channel without a sub-channel to lead on to. */
export function EmptyChannel() {
  const channel = useAppSelector(selectCurrentFirstChannel)
  // Who comes from discovery has read the name there, before the channel's own record is loaded.
  const card = useDiscoverChannelDetailById(
    useAppSelector(({ common }) => common.channel.firstChannelId),
  )
  return <EmptyPlaceholder tips={`欢迎来到${channel?.name ?? card?.firstChannelName ?? ''}`} />
}
