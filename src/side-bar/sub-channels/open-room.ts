import { isLiveType, isVoiceType } from '#common/channel-kinds'
import { URL_SOURCE } from '#common/url-source'
import { RouteService } from '../../channels/entering/route-service'
import { multiUserSlice } from '../../channels/me/multi-user'
import { selectSubChannelInfoById } from '../../channels/rooms/sub-channels'
import { readPlace } from '../../channels/visit/place'
import { getSingleInstance } from '../../services/service-look-up'
import { selectLoginUserId } from '../../signin/my-user-info'
import { getStore } from '../../store/app-store'
import { jumpRoom } from '../../text/links'
import { getUnixTimestamp } from '../../text/times'
import {
  reportClickSubChannel,
  reportClickVoiceSubChannel,
  reportSignTipShow,
} from '../side-bar-dots'

const HOUR = 60 * 60

/** Opens a room of the open channel. */
export function openRoom(id: number, groupId: number): void {
  const { dispatch, getState } = getStore()
  const room = selectSubChannelInfoById(getState(), id)
  if (!room) return
  const { firstChannelId, secondChannelId } = readPlace()
  const { secondChannelType: type, needPassword, hasSignGift, abKey, relateId } = room
  const uid = selectLoginUserId(getState())
  const { updateGuideForNewChannel, upsertSubChannelBrowerHistory } = multiUserSlice.actions
  dispatch(updateGuideForNewChannel({ uid, firstChannelId, stepField: 'step2', needVisible: true }))
  reportClickSubChannel(firstChannelId, groupId, id, type)
  const routes = getSingleInstance(RouteService)
  if (id === secondChannelId && !routes.isShut(id)) return

  const historyList = [{ secondChannelID: id, expiredAt: getUnixTimestamp() + HOUR }]
  dispatch(upsertSubChannelBrowerHistory({ uid, historyList }))
  if (isVoiceType(type)) {
    reportClickVoiceSubChannel(firstChannelId, secondChannelId, id, Boolean(needPassword))
  }
  if (hasSignGift) reportSignTipShow(firstChannelId, secondChannelId, abKey)
  if (isLiveType(type) && relateId) jumpRoom(relateId)
  else routes.jumpToChannel(firstChannelId, id, URL_SOURCE.左侧频道列表)
}
