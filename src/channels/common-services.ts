import { catchError, EMPTY, filter, from, map, type Observable } from 'rxjs'
import { ChannelErrorType } from '#common/channel-kinds'
import type { ApiEnvelope, HttpRequestConfig } from '#common/webapi/types'
import { notify } from '../components/ToastHost/notify'
import { getSetting } from '../services/settings'
import { Service } from '../signin/service-base'
import { getUnixTimestamp } from '../text/times'
import { http, userHttp } from '../webapi/http'
import { forbidSlice } from './me/forbid'
import { memberListStatusSlice } from './member-list-status'
import { channelSlice, type UserProp } from './visit/visited-channel'

type Forbid = Parameters<typeof forbidSlice.actions.updateAllForbid>[0]

interface DataRequest extends HttpRequestConfig {
  /** Hears of a refusal. */
  onError?: (reply: ApiEnvelope) => void
}

interface ListedMember {
  hashUid: string
  nickname: string
  channelNickname?: string
  headUrl?: string
}

const notForbidding: Forbid = {
  forbidVoiceDialogVisible: false,
  forbidVoiceName: '',
  forbidVoiceHashUid: '',
  forbidVoiceStatus: false,
}

/** How members are called, by the server's clock, and what else surrounds the visited channel. */
export class CommonServices extends Service {
  /** Seconds that this computer's clock is ahead of the server's. */
  timeDiff = 0

  constructor() {
    super()
    this.setDiffTime()
  }

  getNowTime = (): number => getUnixTimestamp()

  /** Milliseconds since 1970, as messages tell their time. */
  serverNow = (): number => Date.now() - this.timeDiff * 1000

  async setDiffTime(): Promise<void> {
    const baseURL = getSetting('MAIN_URL')
    const reply = await http.get('/api/v1/timestamp', { baseURL }).catch(() => undefined)
    const date = Number(reply?.date)
    if (date) this.timeDiff = this.getNowTime() - date
  }

  userPropAddTime = (user: UserProp): UserProp => ({
    ...user,
    time: this.getNowTime() - this.timeDiff,
  })

  updateUserProp(users: UserProp | UserProp[]): void {
    const stamped = Array.isArray(users)
      ? users.map(this.userPropAddTime)
      : this.userPropAddTime(users)
    this.dispatch(channelSlice.actions.updateUserProp(stamped))
  }

  /** How the members of a list are called, which it gives back. */
  rememberMembers = <Members extends readonly ListedMember[]>(members: Members): Members => {
    this.updateUserProp(
      members.map(({ hashUid, headUrl, nickname, channelNickname }) => ({
        hashUid,
        avatar: headUrl,
        nick: nickname,
        channelNickname,
      })),
    )
    return members
  }

  /**
   * For records that tell their time themselves.
   * @offered
   */
  updateUserPropBySeq(users: UserProp[]): void {
    this.dispatch(channelSlice.actions.updateUserProp(users))
  }

  getMemberInfo = (hashUid: string): UserProp | undefined =>
    this.getState().common.channel.cacheUserProp[hashUid]

  getHashUidShowName(hashUid: string): string {
    const { channelNickname, nick } = this.getMemberInfo(hashUid) ?? {}
    return channelNickname || nick || ''
  }

  clearUserProps(): void {
    this.setDiffTime()
    this.dispatch(channelSlice.actions.clearUserProps())
  }

  /**
   * The data of a successful reply. Failures are shown, and end the stream without a value.
   * @offered
   */
  reqData<Data = unknown>({ onError, data, ...request }: DataRequest): Observable<Data> {
    const isPost = request.method?.toLowerCase() === 'post'
    const { showToast, showErrorToastOnly } = request.options ?? {}
    return from(
      userHttp<Data>({ ...request, ...(isPost ? { data } : { params: data as object }) }),
    ).pipe(
      filter((reply) => {
        if (reply.error === 0) return true
        onError?.(reply)
        if (!showToast && !showErrorToastOnly) notify('info', reply.msg || '请求失败')
        return false
      }),
      map((reply) => reply.data ?? ({} as Data)),
      catchError(() => {
        notify('info', '请求失败')
        return EMPTY
      }),
    )
  }

  toggleMemberListStatus(): void {
    this.dispatch(memberListStatusSlice.actions.toggleMemberListStatus())
  }

  updateAllForbidConfig(changes: Forbid): void {
    this.dispatch(forbidSlice.actions.updateAllForbid(changes))
  }

  resetForbidVoiceData(): void {
    this.updateAllForbidConfig(notForbidding)
  }

  /** The visited channel doesn't exist. */
  detailError(): void {
    this.dispatch(channelSlice.actions.updateErrorState({ error: ChannelErrorType.inExistence }))
  }

  detailOk(): void {
    this.dispatch(channelSlice.actions.updateErrorState({ error: ChannelErrorType.normal }))
  }
}
