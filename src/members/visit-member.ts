import { isChannelId } from '#common/channel-ids'
import { ONLINE_STATUS } from '#common/online-status'
import { URL_SOURCE } from '#common/url-source'
import { streamDot } from '../analytics/dots'
import { RouteService } from '../channels/entering/route-service'
import { readPlace } from '../channels/visit/place'
import { notify } from '../components/ToastHost/notify'
import { getSingleInstance } from '../services/service-look-up'
import { getStore } from '../store/app-store'
import { jumpRoom, openMemberPage } from '../text/links'
import type { UserCardInfo } from './user-card-info'

/** Leads to where the member is: his voice room, his live room or his page on the forum. */
export function visitMember({ onlineStatus, uid, userCardJumpInfo = {} }: UserCardInfo): void {
  const { rid, firstChannelId, secondChannelId, hashUid } = userCardJumpInfo
  if (onlineStatus === ONLINE_STATUS.ON_VOICE) {
    report('2', secondChannelId)
    if (Number(secondChannelId) === readPlace().secondChannelId) notify('info', '你已在该子频道')
    else if (firstChannelId && isChannelId(firstChannelId) && isChannelId(secondChannelId)) {
      const route = getSingleInstance(RouteService)
      route.jumpToChannel(firstChannelId, secondChannelId, URL_SOURCE.用户卡片)
    }
  } else if (onlineStatus === ONLINE_STATUS.ON_LIVE) {
    report('1', rid)
    jumpRoom(rid)
  } else {
    report('3', uid)
    if (hashUid) openMemberPage(hashUid)
  }
}

function report(_act_type: string, _com_id: unknown) {
  const ext = { _pinid: getStore().getState().userCard.firstChannelId, _act_type, _com_id }
  streamDot.click('20010220200N', ext)
}
