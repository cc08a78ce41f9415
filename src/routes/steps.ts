import { toSafeChannelId } from '#common/channel-ids'
import { fillRoomPorts } from '../channels/entering/room-ports'
import { RouteService } from '../channels/entering/route-service'
import { multiUserSlice } from '../channels/me/multi-user'
import { TimHandleServices } from '../channels/notices/tim-handle-services'
import { channelSlice } from '../channels/visit/visited-channel'
import { ChatContentServices } from '../chat/chat-content-services'
import { openHistory } from '../chat/open-history'
import { resetAllExposedMessages } from '../messages/exposed-messages'
import { getSingleInstance } from '../services/service-look-up'
import { selectLoginUserId } from '../signin/my-user-info'
import type { RouteSteps } from './route-load'

type Step = NonNullable<RouteSteps['beforeRouteEnter']>

// The first room is entered before the code of its views has come.
fillRoomPorts({ openHistory })

export const firstChannelBeforeEnter: Step = ({ firstChannelId }, { singal }) => {
  resetAllExposedMessages()
  const channel = toSafeChannelId(firstChannelId)
  return getSingleInstance(RouteService).jumpDefaultChannel(channel, singal)
}

/**
 * Before a room is entered, nothing of the last one may be left. Its page keeps it from then on
 * (`useRoomServices` in `Chat.tsx`).
 */
function openRoom(secondChannelId: number) {
  const chat = getSingleInstance(ChatContentServices)
  const notices = getSingleInstance(TimHandleServices)
  chat.clear()
  notices.clearRegister2()
  chat.initSubscribe(secondChannelId)
  notices.registerTimServices2()
}

export const channelPreload: Step = (params, { store, singal }) => {
  resetAllExposedMessages()
  const firstChannelID = toSafeChannelId(params.firstChannelId)
  const secondChannelID = toSafeChannelId(params.secondChannelId)
  const uid = selectLoginUserId(store.getState())
  store.dispatch(
    multiUserSlice.actions.updateLastestChannelBrowerHistory({
      uid,
      firstChannelID,
      secondChannelID,
    }),
  )
  return getSingleInstance(RouteService).channelPreloadWhenEnter(
    firstChannelID,
    secondChannelID,
    () => openRoom(secondChannelID),
    singal,
  )
}

export const hasEnterChannel: Step = (params, { store }) =>
  store.dispatch(
    channelSlice.actions.hasEnterChannel({
      firstChannelId: toSafeChannelId(params.firstChannelId),
      secondChannelId: toSafeChannelId(params.secondChannelId),
    }),
  )
