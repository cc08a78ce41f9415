import { ChannelErrorType } from '#common/channel-kinds'
import { Chat } from '../chat/Chat'
import { useAppSelector } from '../store/app-hooks'
import { VoiceChannelContent } from '../voice-room/VoiceChannelContent'
import { EmptyPlaceholder } from './EmptyPlaceholder'
import { RoomSkeleton } from './RoomSkeleton'

/** The open sub-channel. */
export function Home() {
  const error = useAppSelector(({ common }) => common.channel.detailChannelError)
  if (error === ChannelErrorType.inExistence) return <EmptyPlaceholder tips="频道不存在" />
  return <Chat skeleton={<RoomSkeleton />} voiceRoom={<VoiceChannelContent />} />
}
