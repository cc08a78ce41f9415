import { EnumBizType } from '#common/biz-types'
import { ChannelServices } from '../channels/channel-services'
import { selectJoinedFirstChannelIds } from '../channels/me/my-user-data'
import { selectSecondChannelIdsByFid } from '../channels/rooms/groups'
import { readPlace } from '../channels/visit/place'
import { getSingleInstance } from '../services/service-look-up'
import { Service } from '../signin/service-base'
import { followRoomNotices, type VoiceNotice } from './room-notices'
import { type SentPerson, toVoiceUserInfo } from './sent-person'
import { type VoiceUserInfo, voiceChannelControlPanelSlice } from './voice-connection'

/** Whoever comes has his microphone closed, whatever he had in the room before. */
const asNewcomer = (person: SentPerson): VoiceUserInfo => ({
  ...toVoiceUserInfo({ ...person, voiceStatus: 0 }),
  isSpeaking: false,
})

/** Keeps the people of voice rooms in step with who comes, goes and is given another standing. */
export class VoicePeopleServices extends Service {
  readonly #channelServices = getSingleInstance(ChannelServices)

  constructor() {
    super()
    const { removeOneConnectUser, upsertOneConnectUser } = voiceChannelControlPanelSlice.actions
    followRoomNotices(this.#isJoined, {
      [EnumBizType.VoiceUserListChanged]: (notice) => {
        const { sid, userInfo } = this.#updateRow(notice)
        if (userInfo) this.dispatch(upsertOneConnectUser({ sid, user: asNewcomer(userInfo) }))
      },
      [EnumBizType.VoiceUserIdentityChange]: (notice) => {
        const { sid, userInfo } = this.#updateRow(notice)
        if (userInfo) this.dispatch(upsertOneConnectUser({ sid, user: toVoiceUserInfo(userInfo) }))
      },
      [EnumBizType.VoiceUserOut]: (notice) => {
        const { sid, uid } = this.#updateRow(notice)
        if (uid) this.dispatch(removeOneConnectUser({ sid, uid }))
      },
    })
  }

  /** What the side bar shows of the room. Gives whom the notice is about. */
  #updateRow({ secondChannelId: sid = 0, voiceUserInfo = {} }: VoiceNotice) {
    const { total = 0, lastUserInfos = [], userInfo, uid } = voiceUserInfo
    if (sid)
      this.#channelServices.updateSecondChannelInfo(sid, {
        onlinePeopleNum: total,
        topPeopleList: lastUserInfos.map(toVoiceUserInfo),
      })
    return { sid, userInfo, uid }
  }

  /** Rooms of other channels may be linked in, and so stand in the list of a joined one. */
  #isJoined = ({ firstChannelId, secondChannelId }: VoiceNotice) => {
    const state = this.getState()
    const open = readPlace().firstChannelId
    const isLinkedIn = () =>
      selectSecondChannelIdsByFid(state, open).some((id) => Number(id) === secondChannelId)
    const joined = selectJoinedFirstChannelIds(state).map(Number)
    return joined.some((id) => id === firstChannelId || (id === open && isLinkedIn()))
  }
}
