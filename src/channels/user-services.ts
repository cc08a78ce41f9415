import { from, type Subscription } from 'rxjs'
import { getSingleInstance } from '../services/service-look-up'
import { myUserInfoSlice, UserSliceAction } from '../signin/my-user-info'
import { Service } from '../signin/service-base'
import { askingAnew } from '../webapi/replies'
import { change, dataOf, read } from './channel-api'
import { CommonServices } from './common-services'
import type { MemberCandidate } from './identity-groups/records'
import { readLasting } from './lasting-reads'
import { type Id, type MyFirstChannelInfo, multiUserSlice } from './me/multi-user'

/** A user as a member of a first-level channel. */
interface Member {
  hashUid: string
  uid?: Id
  nickname?: string
  channelNickname?: string
  headUrl?: string
}

interface MemberPage {
  records: MemberCandidate[]
}

/** The signed-in user and others as members of first-level channels. */
export class UserServices extends Service {
  readonly #common = getSingleInstance(CommonServices)

  /** @offered */
  updateTimUid(id: string): void {
    this.dispatch(myUserInfoSlice.actions.updateTimUid(id))
  }

  /** @offered */
  updateUserInfo(changes: Parameters<typeof UserSliceAction.updateUserInfo>[0]): void {
    this.dispatch(UserSliceAction.updateUserInfo(changes))
  }

  /** @offered */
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
  getUserChannelInfo(firstChannelId: number, refresh = false): Subscription {
    const uid = this.currentUid
    const params = { firstChannelId, ...askingAnew(refresh) }
    return from(dataOf(readLasting<Member>('v3/first/userInfo', params))).subscribe((member) => {
      if (!member) return
      this.#remember(member)
      const firstChannel = {
        loading: false,
        ...member,
        firstChannelID: firstChannelId,
        ready: true,
      }
      this.dispatch(multiUserSlice.actions.upsertOneForUserFirstChannel({ uid, firstChannel }))
    })
  }

  getSubChannelManageList(firstChannelId: Id, identityGroupId: Id, current: number, size: number) {
    const params = { firstChannelId, identityGroupId, current, size }
    return read<MemberPage>('user/search/identityGroup/member/list', params)
  }

  getSubChannelGroupList(firstChannelId: Id, current: number, size: number) {
    const params = { firstChannelId, current, size }
    return read<MemberPage>('user/search/queryFirstChannelUserPage', params)
  }

  searchMenbersList(firstChannelId: Id, _secondChannelId: Id | undefined, nickname: string) {
    return read<MemberCandidate[]>('user/search/firstChannel', { firstChannelId, nickname })
  }

  /** @offered */
  addMenbers(firstChannelId: Id, identityGroupId: Id, members: string[] = []) {
    const fields = { firstChannelId, identityGroupId, memberList: JSON.stringify(members) }
    return change('identityGroup/member/add', fields, { failure: '请求失败' })
  }

  /** @offered */
  deleteMenbers(firstChannelId: Id, identityGroupId: Id, members: string[] = []) {
    const fields = { firstChannelId, identityGroupId, memberList: JSON.stringify(members) }
    return change('identityGroup/member/remove', fields, null)
  }

  /** How a member is called now; empty where nobody answers. */
  async getNewName(firstChannelId: Id, hashUid: string): Promise<Partial<Member>> {
    if (!(Number(firstChannelId) > 0)) {
      console.warn('member/getUserInfo params firstChannelId is -1 ?!')
      return {}
    }
    const member = await dataOf(read<Member>('member/getUserInfo', { firstChannelId, hashUid }))
    if (!member) return {}
    this.#remember({ ...member, hashUid })
    return member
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
