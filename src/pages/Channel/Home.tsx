import { ChannelErrorType } from '#common/channel-kinds'
import { EmptyPlaceholder } from '../../layouts/EmptyPlaceholder'
import { ChannelTitleSketleton } from '../../layouts/RoomSkeleton'
import { useAppSelector } from '../../state/app-hooks'

/** The open sub-channel. */
export function Home() {
  const error = useAppSelector(({ common }) => common.channel.detailChannelError)
  if (error === ChannelErrorType.inExistence) return <EmptyPlaceholder tips="频道不存在" />
  return <ChannelTitleSketleton />
}
