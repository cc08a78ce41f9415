import { ChannelErrorType } from '#common/channel-kinds'
import { dot } from '../../analytics/dots'
import { change } from '../../channels/channel-api'
import { ChannelServices } from '../../channels/channel-services'
import { selectCurrentVisitChannelID } from '../../channels/visit/current-visit'
import { notify } from '../../components/ToastHost/notify'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { appNavigate } from '../../services/navigation'
import { getSingleInstance } from '../../services/service-look-up'
import { sleep } from '../../timing/sleep'

interface Dissolution {
  channelCloseStatus: number
  channelDelayCloseTime: number
}

const DISSOLVED = 2
/** Milliseconds that the dialogs take to close. */
const CLOSING = 100

/**
 * Gives up a channel. The server does that at once, or tells when it will. In the place of a channel
 * that is gone opens `next`.
 */
export async function dissolve(firstChannelId: number, next?: string | number): Promise<void> {
  const channelServices = getSingleInstance(ChannelServices)
  const reply = await change<Dissolution>('v3/first/applyCloseChannel', { firstChannelId })
  if (!reply) {
    // It may have happened all the same. Nobody has to wait for that.
    channelServices.getLv1ChannelInfo(firstChannelId, true).then((error) => {
      if (error === ChannelErrorType.inExistence) leave(firstChannelId, next)
    })
    return
  }
  if (reply.error !== 0 || !reply.data) return
  const channelCloseStatus = Number(reply.data.channelCloseStatus)
  const { channelDelayCloseTime } = reply.data
  const isDissolved = channelCloseStatus === DISSOLVED
  const _click_results = isDissolved ? '1' : '2'
  dot.click('200500J0N002', { _pinid: String(firstChannelId), _click_results })
  const changes = { channelCloseStatus, channelDelayCloseTime }
  if (isDissolved) await leave(firstChannelId, next)
  else channelServices.updateFirstChannelInfo(firstChannelId, changes)
}

/** Closes what was open of the channel, and then the channel. */
async function leave(firstChannelId: number, next: string | number = 'discover'): Promise<void> {
  const isOpen = () => selectCurrentVisitChannelID().firstChannelId === firstChannelId
  notify('success', '解散频道成功')
  if (isOpen()) getSingleInstance(InteractServices).emit('DESTORY_ALL')
  await sleep(CLOSING)
  getSingleInstance(ChannelServices).dropDissolved(firstChannelId)
  if (isOpen()) appNavigate(`/channel/${next}`, { replace: true })
}
