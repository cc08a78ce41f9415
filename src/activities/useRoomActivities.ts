import { useEffect, useEffectEvent, useState } from 'react'
import { streamDot } from '../analytics/dots'
import { selectCurrentFirstChannel } from '../channels/first-channels'
import { ownerOf, selectSubChannelInfoById } from '../channels/rooms/sub-channels'
import type { Place } from '../channels/visit/place'
import type { MenuEntry } from '../components/PopupMenu/MenuEntries'
import { notify } from '../components/ToastHost/notify'
import { getConversationID } from '../im/ids'
import { Scene } from '../messages/team-battles'
import { InteractServices } from '../services/dialog-bus/interact-services'
import { getSingleInstance, useService } from '../services/service-look-up'
import { getSetting } from '../services/settings'
import { selectLoginUser } from '../signin/my-user-info'
import { getStore } from '../store/app-store'
import { useRetries } from '../timing/useRetries'
import { CommonIframeWrapperServices } from '../window/common-iframe-wrapper-services'
import { exchangePage, toQuery } from './activity-pages'
import { showPublishLottery } from './lotteries/show-publish-lottery'
import { type RoomActivity, usePipRightOperates } from './pip-right-operates'
import { PipRightOperatesServices } from './pip-right-operates-services'

const AUCTION = 'auction'
const CLICKED = 1
const SHOWN = 3

/** What a room offers beside writing, as entries of a menu, which says whether it is shown. */
export function useRoomActivities(
  { firstChannelId, secondChannelId }: Place,
  isShown: boolean,
): MenuEntry[] {
  const services = useService(PipRightOperatesServices)
  const [hasFailed, setFailed] = useState(false)
  const load = async () => {
    setFailed(!(await services.getPipRightCheck({ firstChannelId, secondChannelId })))
  }
  const begin = useEffectEvent(load)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each room has its own
  useEffect(() => {
    begin()
    return () => services.forgetRoom()
  }, [services, firstChannelId, secondChannelId])
  useRetries(hasFailed, load)

  const activities = usePipRightOperates('switchs')
  const showsAuction = isShown && activities.some(({ bizKey }) => bizKey === AUCTION)
  const report = useEffectEvent(reportAuction)
  useEffect(() => {
    if (showsAuction) report({ firstChannelId, secondChannelId }, SHOWN)
  }, [showsAuction, firstChannelId, secondChannelId])

  return activities.flatMap((activity) => {
    const kind = KINDS[activity.bizKey]
    if (!kind) return []
    const { icon, open } = kind
    const onClick = () => open({ firstChannelId, secondChannelId }, activity)
    return { key: activity.bizKey, label: activity.label, icon, onClick }
  })
}

interface Kind extends Required<Pick<MenuEntry, 'icon'>> {
  open: (room: Place, activity: RoomActivity) => void
}

const emit: InteractServices['emit'] = (...event) =>
  getSingleInstance(InteractServices).emit(...event)

/** What this client can open. */
const KINDS: Record<string, Kind | undefined> = {
  lottery: { icon: 'lottery', open: showPublishLottery },
  survey: { icon: 'survey', open: (room) => emit('CLICK_IFRAME_POP', { url: surveyPage(room) }) },
  instant_play: {
    icon: 'instant_play',
    open: () => emit('DRIVE_BLACK_POP', { scene: Scene.scene1305 }),
  },
  [AUCTION]: {
    icon: 'auction',
    open(room) {
      emit('GUILD_AUCTION_POP', 'DIALOG_GUILD_AUCTION')
      reportAuction(room, CLICKED)
    },
  },
  gameExchange: { icon: 'gameExchange', open: (_room, activity) => openExchange(activity) },
}

/** Where managers write forms. */
function surveyPage({ firstChannelId, secondChannelId }: Place): string {
  const state = getStore().getState()
  const { token, userSubChannelInfo } = selectLoginUser(state)
  // Rooms of other channels are shown here as well.
  const owner = ownerOf(selectSubChannelInfoById(state, secondChannelId), firstChannelId)
  const fields = {
    firstChannelId,
    secondChannelId,
    topicId: getConversationID(owner, secondChannelId, false),
    identityId: userSubChannelInfo.highestIdentityGroupId,
    token,
  }
  return `${getSetting('H5_ACTIVITES_URL')}/survey-h5?${toQuery(fields)}`
}

function openExchange({ extraData }: RoomActivity) {
  const state = getStore().getState()
  const { cid2 } = state.pipRightOperates.extraData.gameExchange ?? {}
  if (!extraData?.url || !cid2) return
  const { token, uid, nickname, avatar } = selectLoginUser(state)
  const user = { uid, nickname, avatar, token }
  const page = exchangePage(hostChannel.environment.config, extraData.url, cid2, user)
  if (!page) return notify('info', '链接解析错误')
  const frames = getSingleInstance(CommonIframeWrapperServices)
  frames.openIframeWrapper(page, { width: 380, height: 504 })
}

function reportAuction({ firstChannelId, secondChannelId }: Place, event_id: number): void {
  const _rid = String(selectCurrentFirstChannel(getStore().getState())?.channelKey ?? '')
  const ext = { _pinid: String(firstChannelId), _s_pinid: String(secondChannelId), _rid }
  streamDot.report('20010220200L', event_id, ext)
}
