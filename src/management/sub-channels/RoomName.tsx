import type { ComponentProps } from 'react'
import { ChannelServices } from '../../channels/channel-services'
import { ChannelNameInput } from '../../components/ChannelNameInput/ChannelNameInput'
import { useService } from '../../services/service-look-up'

/** The name of a room or a group. The server counts a Chinese character as two. */
export function RoomName(props: ComponentProps<typeof ChannelNameInput>) {
  const { calcTextLength } = useService(ChannelServices)
  return <ChannelNameInput maxLimit={24} {...props} customScaleNum={0.5} measure={calcTextLength} />
}
