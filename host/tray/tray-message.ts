import { maxBy, sortBy, sumBy } from 'es-toolkit'
import type { TrayListEntry, TrayNotice } from '#common/ipc/tray'
import type { ChannelNames } from './channel-names'

interface StoredEntry extends TrayListEntry {
  /** Nobody sees it before its names are known, or are known not to come. */
  isWaiting: boolean
}

/**
 * The notices that nobody has read: of each sub-channel the latest one, with how many there were.
 * They are stored as they arrive, so that names which come late neither bring back what was read nor
 * put an older text over a newer one.
 */
export class TrayMessage {
  /** By first-level channel and sub-channel. */
  readonly #channels = new Map<string, Map<string, StoredEntry>>()
  #latest = 0

  /** First-level channels with notices. */
  get size() {
    return this.#channels.size
  }

  get unreadTotal() {
    return sumBy(this.displayMessageList, ({ unreadTotal }) => unreadTotal)
  }

  /** One line for each first-level channel: its latest notice and the number of all, newest first. */
  get displayMessageList(): TrayListEntry[] {
    const lines = [...this.#channels.values()].flatMap((entries) => {
      const shown = [...entries.values()].filter(({ isWaiting }) => !isWaiting)
      const latest = maxBy(shown, ({ receiveTime }) => receiveTime)
      if (!latest) return []
      const { isWaiting, ...line } = latest
      return { ...line, unreadTotal: sumBy(shown, ({ unreadTotal }) => unreadTotal) }
    })
    return sortBy(lines, [({ receiveTime }) => -receiveTime])
  }

  add({ count = 1, ...notice }: TrayNotice) {
    // Several may come within one millisecond, and the last of them is the latest.
    this.#latest = Math.max(Date.now(), this.#latest + 1)
    const fid = String(notice.fid)
    const sid = String(notice.sid)
    const entries = this.#channels.get(fid) ?? new Map<string, StoredEntry>()
    this.#channels.set(fid, entries)
    const { unreadTotal = 0, isWaiting = true, ...before } = entries.get(sid) ?? {}
    const { firstChannelBaseInfo, secondChannelBaseInfo } = { ...before, ...notice }
    entries.set(sid, {
      ...notice,
      fid,
      sid,
      firstChannelBaseInfo,
      secondChannelBaseInfo,
      typeDesc: getMessageTypeDescribe(notice),
      receiveTime: this.#latest,
      unreadTotal: unreadTotal + count,
      isWaiting,
    })
  }

  /** Shows the sub-channel's notice, if there still is one, with the names that are known. */
  reveal(fid: string, sid: string, names: ChannelNames) {
    const entry = this.#channels.get(fid)?.get(sid)
    if (entry) Object.assign(entry, names, { isWaiting: false })
  }

  /** Without a sub-channel all of the first-level channel. */
  remove(fid: string, sid?: string) {
    const entries = this.#channels.get(fid)
    if (sid) entries?.delete(sid)
    if (!sid || entries?.size === 0) this.#channels.delete(fid)
  }

  clear() {
    this.#channels.clear()
  }
}

function getMessageTypeDescribe({ type, atSubjectName }: TrayNotice): string {
  if (type === 1) return '[有人@我]'
  if (type === 2) return '[@所有人]'
  return type === 3 && atSubjectName ? `[@${atSubjectName}]` : ''
}
