import { useIsChannelGone } from '../channels/visit/current-visit'
import { Chat } from '../chat/Chat'
import { VoiceChannelContent } from '../voice-room/VoiceChannelContent'
import { EmptyPlaceholder } from './EmptyPlaceholder'
import { RoomSkeleton } from './RoomSkeleton'

/** The open sub-channel. */
export function Home() {
  if (useIsChannelGone()) return <EmptyPlaceholder />
  return <Chat skeleton={<RoomSkeleton />} voiceRoom={<VoiceChannelContent />} />
}
