import { mapValues } from 'es-toolkit'
import { ChannelServices } from '../channels/channel-services'
import { CommonConfig } from '../channels/common-config'
import { CommonServices } from '../channels/common-services'
import { RouteService } from '../channels/entering/route-service'
import { PermissionServices } from '../channels/me/permission-services'
import { NotifyConfigService } from '../channels/notify/notify-config-service'
import { ChildChannelServices } from '../channels/rooms/child-channel-services'
import { SubChannelListServices } from '../channels/rooms/sub-channel-list-services'
import { SubChannelService } from '../channels/rooms/sub-channel-service'
import { UserServices } from '../channels/user-services'
import { InteractServices } from '../services/dialog-bus/interact-services'
import { getSingleInstance } from '../services/service-look-up'

const services = {
  ChannelServices,
  ChildChannelServices,
  CommonConfig,
  CommonServices,
  NotifyConfigService,
  InteractServices,
  PermissionServices,
  RouteService,
  SubChannelListServices,
  SubChannelService,
  UserServices,
}

/** Lets the console of a page that was opened for debugging call services by their class names. */
export function publishServices() {
  const found = Object.defineProperties(
    {},
    mapValues(services, (service) => ({
      enumerable: true,
      get: () => getSingleInstance<unknown>(service),
    })),
  )
  Object.assign(globalThis, { __services: found })
}
