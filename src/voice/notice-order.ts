import { EnumBizType } from '#common/biz-types'

/** What it needs to know of a notice about a voice room. */
export interface TimedNotice {
  time?: number | string
  secondChannelId?: Id
  /** Whom it is about, unless he came or went. */
  uid?: Id
  voiceUserInfo?: { uid?: Id; userInfo?: { uid?: Id } }
}

type Id = number | string

/**
 * Notices overtake each other. Of what concerns the same room, and the same person there, an older one
 * changes nothing.
 */
export class NoticeOrder {
  readonly #latest = new Map<string, number>()

  accepts(notice: TimedNotice, type: number): boolean {
    const sent = Number(notice.time ?? Number.NaN)
    if (!(sent >= 0)) return true
    const key = `${notice.secondChannelId} ${subjectOf(notice, type)}`
    const isNew = sent >= (this.#latest.get(key) ?? 0)
    if (isNew) this.#latest.set(key, sent)
    return isNew
  }
}

function subjectOf({ uid, voiceUserInfo }: TimedNotice, type: number): string {
  if (type === EnumBizType.VoiceUserOut) return `presence ${voiceUserInfo?.uid}`
  if (type === EnumBizType.VoiceUserListChanged) return `presence ${voiceUserInfo?.userInfo?.uid}`
  return `${type} ${uid}`
}
