import { EnumBizType } from '#common/biz-types'

/** What it needs to know of a notice about the people in a voice room. */
export interface TimedNotice {
  time?: number | string
  voiceUserInfo?: { uid?: Id; userInfo?: { uid?: Id } }
}

type Id = number | string

/** Notices overtake each other. Of what concerns the same person an older one changes nothing. */
export class NoticeOrder {
  readonly #latest = new Map<string, number>()

  accepts({ time, voiceUserInfo = {} }: TimedNotice, type: number): boolean {
    const sent = Number(time ?? Number.NaN)
    if (!(sent >= 0)) return true
    const isLeaving = type === EnumBizType.VoiceUserOut
    const isEntering = type === EnumBizType.VoiceUserListChanged
    const uid = isLeaving ? voiceUserInfo.uid : isEntering ? voiceUserInfo.userInfo?.uid : undefined
    const key = isLeaving || isEntering ? `user ${uid}` : `type ${type}`
    const isNew = sent >= (this.#latest.get(key) ?? 0)
    if (isNew) this.#latest.set(key, sent)
    return isNew
  }
}
