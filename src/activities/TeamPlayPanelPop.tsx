import { useEffect, useRef, useState } from 'react'
import * as v from 'valibot'
import { selectCurrentFirstChannel } from '../channels/first-channels'
import { useCurrentVisitChannelID } from '../channels/visit/current-visit'
import { readPlace } from '../channels/visit/place'
import { Scene } from '../messages/team-battles'
import { useDialogRequest } from '../services/dialog-bus/useDialogRequest'
import { useService } from '../services/service-look-up'
import { isSameUser, selectLoginUser } from '../signin/my-user-info'
import { getStore } from '../store/app-store'
import { useFramedPage } from '../window/useFramedPage'
import { ActivityFrameBox } from './ActivityFrameBox'
import { activityPage } from './activity-pages'
import type { TeamPlayRequest } from './dialog-events'
import { PipRightOperatesServices } from './pip-right-operates-services'

const FLAG = 'wzry_play_with'

const Message = v.variant('type', [
  v.object({ type: v.literal(`ReadyMsg_${FLAG}`), data: v.object({ isLoaded: v.literal(true) }) }),
  v.object({
    type: v.literal(`StopGame_${FLAG}`),
    data: v.object({ clicked: v.pipe(v.unknown(), v.check(Boolean)) }),
  }),
])

/** Where members of a room meet for a match. */
export function TeamPlayPanelPop() {
  const { firstChannelId, secondChannelId } = useCurrentVisitChannelID()
  const [opened, close] = useDialogRequest(({ type, data }) =>
    type === 'DRIVE_BLACK_POP' ? { request: data, room: readPlace() } : undefined,
  )
  if (!opened) return null
  const { request, room } = opened
  if (room.firstChannelId !== firstChannelId || room.secondChannelId !== secondChannelId) {
    close()
    return null
  }
  return <TeamPlayPage request={request} close={close} />
}

function TeamPlayPage({ request, close }: { request: TeamPlayRequest; close: () => void }) {
  const services = useService(PipRightOperatesServices)
  const frame = useRef<HTMLIFrameElement>(null)
  const [url] = useState(() => {
    const { token } = selectLoginUser(getStore().getState())
    return activityPage(hostChannel.environment.config, 'webm-h5-play-with', { token })
  })
  const tell = useFramedPage(frame, url, Message, ({ type }) => {
    if (type === `StopGame_${FLAG}`) return close()
    // It says so again when it has loaded anew.
    tell(introduce(request))
    services.registerDriveBlackServies(readPlace().secondChannelId)
  })
  useEffect(() => {
    // News may come faster than views are drawn.
    const { subscribe, getState } = getStore()
    const read = () => getState().pipRightOperates.driveBlacks
    let told = read()
    const stop = subscribe(() => {
      const news = read()
      if (news === told) return
      told = news
      if (news.data) tell({ type: `CppRes_${FLAG}`, data: news })
    })
    return () => {
      stop()
      services.clearDriveBlackServies()
    }
  }, [services, tell])
  return (
    <ActivityFrameBox
      frame={frame}
      url={url}
      title="组队"
      style={{ width: 375, height: 456 }}
      onClose={close}
    />
  )
}

/** What the page hears first: the room and the user, and the team-up that he has chosen. */
function introduce({ scene, currOwnerUid, schemeId }: TeamPlayRequest) {
  const state = getStore().getState()
  const { uid, avatar, userSubChannelInfo } = selectLoginUser(state)
  const common = {
    ...readPlace(),
    avatar,
    roomId: selectCurrentFirstChannel(state)?.channelKey,
    currentUserIdentityID: userSubChannelInfo.highestIdentityGroupId,
  }
  if (scene === Scene.scene1305) {
    return { type: `ChannelInfo_${FLAG}`, data: { ...common, ownerUid: uid } }
  }
  const isOwner = isSameUser(currOwnerUid, uid)
  return { type: `PanelInfo_${FLAG}`, data: { ...common, isOwner, schemeId } }
}
