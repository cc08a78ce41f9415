import { EnumBizType } from '#common/biz-types'
import { ChannelServices } from '../channels/channel-services'
import { selectJoinedFirstChannelIds } from '../channels/me/my-user-data'
import { followNotices } from '../im/follow-notices'
import type { SystemNotice } from '../im/im-observables'
import { getSingleInstance } from '../services/service-look-up'
import { Service } from '../signin/service-base'
import { NoticeOrder, type TimedNotice } from './notice-order'
import { type SentPerson, toVoiceUserInfo } from './sent-person'
import { type VoiceUserInfo, voiceChannelControlPanelSlice } from './voice-connection'

interface VoiceNotice extends SystemNotice, TimedNotice {
  voiceUserInfo?: {
    total?: number
    /** Those that a row can show. */
    lastUserInfos?: SentPerson[]
    /** Who came, or was changed. */
    userInfo?: SentPerson
    /** Who left. */
    uid?: number | string
  }
}

const { VoiceUserListChanged, VoiceUserOut, VoiceUserIdentityChange } = EnumBizType

/** Whoever comes has his microphone closed, whatever he had in the room before. */
const asNewcomer = (person: SentPerson): VoiceUserInfo => ({
  ...toVoiceUserInfo({ ...person, voiceStatus: 0 }),
  isSpeaking: false,
})

/** Keeps the people of voice rooms in step with who comes, goes and is given another standing. */
export class VoicePeopleServices extends Service {
  readonly #channelServices = getSingleInstance(ChannelServices)
  readonly order = new NoticeOrder()

  constructor() {
    super()
    const follow = (type: EnumBizType) => (notice: VoiceNotice) => {
      if (this.#isJoined(notice) && this.order.accepts(notice, type)) this.#update(notice, type)
    }
    followNotices({
      [VoiceUserListChanged]: follow(VoiceUserListChanged),
      [VoiceUserOut]: follow(VoiceUserOut),
      [VoiceUserIdentityChange]: follow(VoiceUserIdentityChange),
    })
  }

  #update({ secondChannelId: sid, voiceUserInfo }: VoiceNotice, type: EnumBizType) {
    if (!sid || !voiceUserInfo) return
    const { total = 0, lastUserInfos = [], userInfo, uid } = voiceUserInfo
    this.#channelServices.updateSecondChannelInfo(sid, {
      onlinePeopleNum: total,
      topPeopleList: lastUserInfos.map(toVoiceUserInfo),
    })
    const { removeOneConnectUser, upsertOneConnectUser } = voiceChannelControlPanelSlice.actions
    if (type === VoiceUserOut) {
      if (uid) this.dispatch(removeOneConnectUser({ sid, uid }))
    } else if (userInfo) this.dispatch(upsertOneConnectUser({ sid, user: asNewcomer(userInfo) }))
  }

  #isJoined = ({ firstChannelId }: VoiceNotice) =>
    selectJoinedFirstChannelIds(this.getState()).some((id) => Number(id) === Number(firstChannelId))
}
