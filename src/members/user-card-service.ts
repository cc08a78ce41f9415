import { streamDot } from '../analytics/dots'
import { CommonServices } from '../channels/common-services'
import { isVisitorOf } from '../channels/me/membership'
import { notify } from '../components/ToastHost/notify'
import { LatestLoad } from '../services/latest-load'
import { getSingleInstance } from '../services/service-look-up'
import { StreamServices } from '../services/streams'
import { Service } from '../signin/service-base'
import { userCardSlice } from './user-card'
import { type Id, requestUserCard } from './user-card-info'
import { UserRightMenuService } from './user-right-menu-service'

const GAP = 5
/** Stands for everybody where a message mentions him. */
const EVERYBODY = '__kImSDK_MesssageAtALL__'

/** Opens the card of a member. Only the one who was clicked last gets it, as long as it is open. */
export class UserCardService extends Service {
  readonly #common = getSingleInstance(CommonServices)
  readonly #menu = getSingleInstance(UserRightMenuService)
  readonly #load = new LatestLoad()

  constructor() {
    super()
    getSingleInstance(StreamServices).subscribe('VOICE_MEMBER_LEFT', (uid) => {
      const { cardInfo } = this.getState().userCard
      if (Number(cardInfo?.uid) === uid) this.closeUserCard()
    })
  }

  async openUserCard(
    box: Pick<DOMRect, 'left' | 'bottom'> | undefined,
    hashId: string,
    firstChannelId: Id,
    secondChannelId: Id,
  ): Promise<void> {
    if (!box || !hashId || !firstChannelId || !secondChannelId || hashId === EVERYBODY) return
    if (isVisitorOf(this.getState(), firstChannelId)) return
    const isWanted = this.#load.start()
    this.#update({
      loading: true,
      visible: true,
      posX: box.left,
      posY: box.bottom + GAP,
      firstChannelId,
      secondChannelId,
      cardInfo: null,
    })
    this.#menu.resetRightMenuInfo()
    const reply = await requestUserCard({ hashId, firstChannelId, secondChannelId })
    if (!isWanted()) return
    const card = reply?.error === 0 ? reply.data : undefined
    if (!card) {
      this.closeUserCard()
      notify('info', reply?.error === 0 ? '查询用户信息异常' : reply?.msg || '网络繁忙')
      return
    }
    const { uid, nickname = '', channelNickname = '', headUrl = '', robotId } = card
    this.#common.updateUserProp({
      hashUid: hashId,
      ...(uid !== undefined && { uid }),
      nick: nickname,
      channelNickname,
      avatar: headUrl,
    })
    this.#update({ loading: false, cardInfo: { ...card, hashId }, activeHashId: hashId })
    if (robotId) {
      const ext = { _botappid: String(robotId), _s_pinid: String(secondChannelId) }
      streamDot.view('110102209', ext)
    }
  }

  closeUserCard(): void {
    this.#load.end()
    if (!this.getState().userCard.visible) return
    const closed = { loading: false, visible: false, posX: 0, posY: 0, cardInfo: null }
    this.#update({ ...closed, firstChannelId: '', secondChannelId: '' })
  }

  #update(changes: Parameters<typeof userCardSlice.actions.update>[0]) {
    this.dispatch(userCardSlice.actions.update(changes))
  }
}
