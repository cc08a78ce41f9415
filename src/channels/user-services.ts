import { from, type Observable, type Subscription } from 'rxjs'
import type { ApiEnvelope } from '#common/webapi/types'
import { replyStream } from '../services/reply-stream'
import { getSingleInstance } from '../services/service-look-up'
import { myUserInfoSlice, UserSliceAction } from '../signin/my-user-info'
import { Service } from '../signin/service-base'
import { userHttp } from '../webapi/http'
import { askingAnew } from '../webapi/replies'
import { CommonServices } from './common-services'
import type { MemberCandidate } from './identity-groups/records'
import { type Id, type MyFirstChannelInfo, multiUserSlice } from './me/multi-user'

/** A user as a member of a first-level channel. */
interface Member {
  hashUid: string
  uid?: Id
  nickname?: string
  channelNickname?: string
  headUrl?: string
}

type Reply<Data = unknown> = Observable<ApiEnvelope<Data>>

const PATH = '/japi/channel/pc'
const SEARCH = `${PATH}/user/search`

/** The signed-in user and others as members of first-level channels. */
export class UserServices extends Service {
  readonly #common = getSingleInstance(CommonServices)

  updateTimUid(id: string): void {
    this.dispatch(myUserInfoSlice.actions.updateTimUid(id))
  }

  updateUserInfo(changes: Parameters<typeof UserSliceAction.updateUserInfo>[0]): void {
    this.dispatch(UserSliceAction.updateUserInfo(changes))
  }

  updateUserSubChannelInfo(
    changes: Parameters<typeof UserSliceAction.updateUserSubChannelInfo>[0],
  ): void {
    this.dispatch(UserSliceAction.updateUserSubChannelInfo(changes))
  }

  /** Without an id only a mute counts, which holds in every channel. */
  updateChannelInfo(userChannelInfo: Partial<MyFirstChannelInfo>): void {
    const { firstChannelID: firstChannelId } = userChannelInfo
    const user = {
      uid: this.currentUid,
      userChannelInfo,
      ...(firstChannelId && { firstChannelId }),
    }
    this.dispatch(multiUserSlice.actions.updateUserChannelInfo(user))
  }

  /** Loads the signed-in user's own record. */
  getUserChannelInfo(firstChannelId: Id, refresh = false): Subscription {
    const uid = this.currentUid
    const params = { firstChannelId, ...askingAnew(refresh) }
    const request = userHttp.get<Member>(`${PATH}/v3/first/userInfo`, { params })
    return from(request.catch(() => undefined)).subscribe((reply) => {
      if (reply?.error !== 0 || !reply?.data) return
      this.#remember(reply.data)
      const firstChannel = {
        loading: false,
        ...reply.data,
        firstChannelID: Number(firstChannelId),
        ready: true,
      }
      this.dispatch(multiUserSlice.actions.upsertOneForUserFirstChannel({ uid, firstChannel }))
    })
  }

  getSubChannelManageList(
    firstChannelId: Id,
    identityGroupId: Id,
    current: number,
    size: number,
  ): Reply<{ records: MemberCandidate[] }> {
    const params = { firstChannelId, identityGroupId, current, size }
    return replyStream(userHttp.get(`${SEARCH}/identityGroup/member/list`, { params }))
  }

  getSubChannelGroupList(
    firstChannelId: Id,
    current: number,
    size: number,
  ): Reply<{ records: MemberCandidate[] }> {
    const params = { firstChannelId, current, size }
    return replyStream(userHttp.get(`${SEARCH}/queryFirstChannelUserPage`, { params }))
  }

  searchMenbersList(
    firstChannelId: Id,
    _secondChannelId: Id | undefined,
    nickname: string,
  ): Reply<MemberCandidate[]> {
    const params = { firstChannelId, nickname }
    return replyStream(userHttp.get(`${SEARCH}/firstChannel`, { params }))
  }

  /** @offered */
  addMenbers(firstChannelId: Id, identityGroupId: Id, members?: string[]): Promise<ApiEnvelope> {
    const fields = { firstChannelId, identityGroupId, memberList: JSON.stringify(members ?? []) }
    const options = { showErrorToastOnly: true, errorToast: '请求失败' }
    return userHttp.post(`${PATH}/identityGroup/member/add`, fields, { options })
  }

  /** @offered */
  deleteMenbers(firstChannelId: Id, identityGroupId: Id, members?: string[]): Promise<ApiEnvelope> {
    const fields = { firstChannelId, identityGroupId, memberList: JSON.stringify(members ?? []) }
    return userHttp.post(`${PATH}/identityGroup/member/remove`, fields)
  }

  /** How a member is called now; empty where nobody answers. */
  async getNewName(firstChannelId: Id, hashUid: string): Promise<Partial<Member>> {
    if (!(Number(firstChannelId) > 0)) {
      console.warn('member/getUserInfo params firstChannelId is -1 ?!')
      return {}
    }
    const params = { firstChannelId, hashUid }
    const reply = await userHttp
      .get<Member>(`${PATH}/member/getUserInfo`, { params })
      .catch(() => undefined)
    if (reply?.error !== 0 || !reply?.data) return {}
    this.#remember({ ...reply.data, hashUid })
    return reply.data
  }

  /** The signed-in user's own name, which may be another in each channel. */
  async getNewNameWhenSidChange(): Promise<void> {
    const { common, user } = this.getState()
    const { timUid } = user.myUserInfo
    const { firstChannelId } = common.channel
    if (firstChannelId && timUid) await this.getNewName(firstChannelId, timUid)
  }

  #remember({ hashUid, uid, nickname = '', channelNickname = '', headUrl = '' }: Member): void {
    this.#common.updateUserProp({
      hashUid,
      ...(uid !== undefined && { uid }),
      nick: nickname,
      channelNickname,
      avatar: headUrl,
    })
  }
}
