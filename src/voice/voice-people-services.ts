import { EnumBizType } from '#common/biz-types'
import { ChannelServices } from '../channels/channel-services'
import { selectJoinedFirstChannelIds } from '../channels/me/my-user-data'
import type { SystemNotice } from '../im/im-observables'
import { TimServices } from '../im/tim-services'
import { getSingleInstance } from '../services/service-look-up'
import { Service } from '../signin/service-base'
import { getUnixTimestamp } from '../text/times'
import { NoticeOrder, type TimedNotice } from './notice-order'
import { voiceChannelControlPanelSlice } from './voice-connection'

interface Person {
  uid: number | string
  avatar?: string
  nickname?: string
  channelNickname?: string
  identityGroupType?: number | string
  voiceStatus?: number
  isMute?: number
}

interface VoiceNotice extends SystemNotice, TimedNotice {
  voiceUserInfo?: {
    total?: number
    /** Those that a row can show. */
    lastUserInfos?: Person[]
    /** Who came, or was changed. */
    userInfo?: Person
    /** Who left. */
    uid?: number | string
  }
}

const { VoiceUserListChanged, VoiceUserOut, VoiceUserIdentityChange } = EnumBizType
const SPEAKING = 1

/** Keeps the people of voice rooms in step with who comes, goes and is given another standing. */
export class VoicePeopleServices extends Service {
  readonly #channelServices = getSingleInstance(ChannelServices)
  readonly order = new NoticeOrder()

  constructor() {
    super()
    const timServices = getSingleInstance(TimServices)
    let isReplay = true
    for (const type of [VoiceUserListChanged, VoiceUserOut, VoiceUserIdentityChange]) {
      timServices.getSYSObservable(type).subscribe((notice: VoiceNotice) => {
        // The rooms that were loaded since know it.
        if (!isReplay && this.#isJoined(notice) && this.order.accepts(notice, type)) {
          this.#update(notice, type)
        }
      })
    }
    isReplay = false
  }

  #update({ secondChannelId: sid, voiceUserInfo }: VoiceNotice, type: EnumBizType) {
    if (!sid || !voiceUserInfo) return
    const { total = 0, lastUserInfos = [], userInfo, uid } = voiceUserInfo
    this.#channelServices.updateSecondChannelInfo(sid, {
      onlinePeopleNum: total,
      topPeopleList: lastUserInfos.map(toShown),
    })
    const { removeOneConnectUser, upsertOneConnectUser } = voiceChannelControlPanelSlice.actions
    if (type === VoiceUserOut) {
      if (uid) this.dispatch(removeOneConnectUser({ sid, uid }))
    } else if (userInfo) this.dispatch(upsertOneConnectUser({ sid, user: toConnected(userInfo) }))
  }

  #isJoined = ({ firstChannelId }: VoiceNotice) =>
    selectJoinedFirstChannelIds(this.getState()).some((id) => Number(id) === Number(firstChannelId))
}

function toShown({ avatar, voiceStatus = 0, ...person }: Person) {
  const isSpeaking = voiceStatus === SPEAKING
  return {
    ...person,
    identityGroupType: Number(person.identityGroupType ?? 0),
    headUrl: avatar,
    voiceStatus,
    isVoiceMuted: !isSpeaking,
    lastVoiceUnMuteTime: isSpeaking ? getUnixTimestamp() : 0,
  }
}

const toConnected = ({ uid, avatar, nickname, channelNickname, ...person }: Person) => ({
  uid,
  headUrl: avatar,
  nickname,
  channelNickname,
  identityGroupType: Number(person.identityGroupType),
  voiceStatus: 0,
  isSpeaking: false,
  isVoiceMuted: true,
  isAudioMuted: person.isMute === 1,
})
