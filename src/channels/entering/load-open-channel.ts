import { getSingleInstance } from '../../services/service-look-up'
import { ChannelServices } from '../channel-services'
import { askLasting } from '../lasting-reads'
import { PermissionServices } from '../me/permission-services'
import { UserServices } from '../user-services'

/** All about the open channel but its rooms. The newest call goes on until there are answers. */
export function loadOpenChannel(firstChannelId: number, refresh = false): void {
  const channels = getSingleInstance(ChannelServices)
  const rights = getSingleInstance(PermissionServices)
  const place = { firstChannelId }
  askLasting('channel', place, () => channels.getLv1ChannelInfo(firstChannelId, refresh))
  askLasting('rights', place, () => rights.setLv1PermissionData(firstChannelId, refresh))
  askLasting('groups', place, () => channels.getLv1IdentityGroupAll(firstChannelId, true))
  getSingleInstance(UserServices).getUserChannelInfo(firstChannelId, refresh)
}
