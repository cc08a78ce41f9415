import { isPlainObject } from 'es-toolkit'
import { type Observable, Subject } from 'rxjs'
import { dot } from '../../analytics/dots'
import { selectCurrentFirstChannel } from '../../channels/first-channels'
import { selectMyUserData } from '../../channels/me/my-user-data'
import { selectCurrentVisitChannelID } from '../../channels/visit/current-visit'
import { defaultLogger } from '../../log/page-log'
import { getSingleInstance } from '../../services/service-look-up'
import { Service } from '../../signin/service-base'
import { EMOJI_CODES, type EmojiCodes, toEmojiCodes } from '../../text/emojis'
import { parseJson } from '../../text/json'
import { COMMON_REGEX } from '../../text/patterns'
import { textOf } from '../../values/foreign'
import type { ChatListMessage } from '../chat-list-message'
import { type CloudCustomData, isSticker, type MessageReply, readCustomData } from '../custom-data'
import { LinkIdentiyServices } from '../link-identiy-services'
import {
  describeCollectionForm,
  describeDeclare,
  describeDriveBlack,
  getAtText,
  getColletcionFormPayload,
  getDeclarePayload,
  getDriveBlackPayload,
  getLotteryPayload,
} from './custom-payloads'
import { findLinks, toLinkPattern } from './links'
import { mergeTypeOf } from './merge-type'
import { parseText } from './parse-text'
import type { TextMarks, TextPayloadPart } from './parts'
import { describeSent } from './send-dot'

export interface ParsedText {
  texSwitchPayloadArray: TextPayloadPart[]
  /** The first link of each piece of text. */
  identifiableLinkList: string[]
}

interface ParseData extends TextMarks {
  /** Set for texts that show the channel's own reactions in place of emoji. */
  isDeclare?: 1
}

interface TextFolded {
  ID: string
  foldEnable: boolean
}

/** Reads messages: their text in pieces, and what their data say. */
export class MessageServices extends Service {
  readonly #common$ = new Subject<{ type: 'TEXT_FOLD_ENABLE'; data: TextFolded }>()
  readonly #loadedAhead = new Set<string>()

  /** @offered */
  getLotteryPayload = getLotteryPayload
  /** @offered */
  getColletcionFormPayload = getColletcionFormPayload
  /** @offered */
  getDriveBlackPayload = getDriveBlackPayload
  /** @offered */
  getDeclarePayload = getDeclarePayload
  /** @offered */
  getAtText = getAtText
  /** @offered */
  getFaceMessage = isSticker

  /** Never fails: a text whose data make no sense is shown as it is. */
  getSwitchTextPayloadData(text: string, data?: ParseData | null): ParsedText {
    const state = this.getState()
    const user = selectMyUserData(state)
    try {
      const parts = parseText(text, data ?? {}, {
        emojis: data?.isDeclare ? toReactionCodes(user?.reactionEmotionList) : EMOJI_CODES,
        liveRoomKey: () => selectCurrentFirstChannel(state)?.channelKey ?? '',
      })
      const links = findLinks(parts, toLinkPattern(user?.staticConfig.urlPattern))
      return { texSwitchPayloadArray: links.parts, identifiableLinkList: links.firstLinks }
    } catch (error) {
      defaultLogger.warn('The data of a text make no sense', error)
      const value = String(text ?? '')
      return { texSwitchPayloadArray: [{ type: 'text', value }], identifiableLinkList: [] }
    }
  }

  /** Only emoji, for texts in one line. */
  switchReplyEmoji(parts: readonly TextPayloadPart[]): TextPayloadPart[] {
    return parts.flatMap((part) => (part.type === 'text' ? splitEmoji(part.value) : part))
  }

  /** @offered */
  switchReplyHtml(text: string): TextPayloadPart[] {
    const parts: TextPayloadPart[] = []
    let start = 0
    for (const { 0: value, index } of text.matchAll(COMMON_REGEX.html)) {
      if (index > start) parts.push({ type: 'text', value: text.slice(start, index) })
      parts.push({ type: 'html', value })
      start = index + value.length
    }
    return [...parts, { type: 'text', value: text.slice(start) }]
  }

  /** The custom data of a message that is written, with which neighbours it may join. */
  calcMsgMergeTypeLocal(
    elementType: number,
    payload: { text?: string | undefined } | undefined,
    customData: object | string,
  ): Record<string, unknown> {
    const read = typeof customData === 'string' ? parseJson(customData) : customData
    const data = isPlainObject(read) ? (read as Record<string, unknown>) : {}
    const msgMergeType = mergeTypeOf(
      elementType,
      data.subType === 'face',
      () => this.getSwitchTextPayloadData(payload?.text ?? '', data).texSwitchPayloadArray,
    )
    return { ...data, msgMergeType }
  }

  beforeSendDot(payload: Parameters<typeof describeSent>[0]): void {
    const { firstChannelId, secondChannelId } = selectCurrentVisitChannelID(this.getState())
    dot.click('200500J02006', {
      _pinid: String(firstChannelId),
      _s_pinid: String(secondChannelId),
      ...describeSent(payload),
    })
  }

  getCollectionFormDesc(message: ChatListMessage, data: ParseData, separator: string) {
    const text = describeCollectionForm(message, separator)
    return this.#describe(getColletcionFormPayload(message), text, data)
  }

  getDriveBlackDesc(message: ChatListMessage, data: ParseData, separator: string) {
    const text = describeDriveBlack(message, separator)
    return this.#describe(getDriveBlackPayload(message), text, data)
  }

  getDeclareDesc(message: ChatListMessage, data: ParseData) {
    return this.#describe(getDeclarePayload(message), describeDeclare(message), data)
  }

  /** @offered */
  getOriginReplyMessage = (message: ChatListMessage): MessageReply | undefined =>
    readCustomData(message).messageReply

  /** @offered */
  getMsgIdentityGroupList = (message: ChatListMessage) => readCustomData(message).showTagList ?? []

  /** @offered */
  getMessageEmoji = (message: ChatListMessage) => structuredClone(message.emojiList ?? [])

  /**
   * Nothing where the message has no custom data.
   * @offered
   */
  getIdentityID = (message: ChatListMessage): string | undefined =>
    message.cloudCustomData ? textOf(readCustomData(message).identityID) : undefined

  /**
   * The first user whom a text mentions.
   * @offered
   */
  findCurrentAnTeUserInfo = <User extends { nick: string }>(text: string, users: readonly User[]) =>
    users.find(({ nick }) => text.includes(`@${nick}`))

  /**
   * Adds a link to the list if its host is known, or the message has a card for a page.
   * @offered
   */
  renderIdentifiableLinkList(link: string, list: string[], customData?: CloudCustomData): void {
    const { customCard } = customData ?? {}
    const hasCard = isPlainObject(customCard) && Boolean(customCard.extraLink)
    if (hasCard || getSingleInstance(LinkIdentiyServices).isKnownHost(link)) list.push(link)
  }

  handleCommonTextEvent(type: 'TEXT_FOLD_ENABLE', data: TextFolded): void {
    this.#common$.next({ type, data })
  }

  getCommonSubscribe(): Observable<{ type: 'TEXT_FOLD_ENABLE'; data: TextFolded }> {
    return this.#common$
  }

  /** Loads pictures that will be shown soon, each once, whenever the page has nothing else to do. */
  lazyLoadImage(list: readonly { src?: string; originalUrl?: string; thumbUrl?: string }[]): void {
    const addresses = list
      .map(({ src, originalUrl, thumbUrl }) => src || originalUrl || thumbUrl || '')
      .filter((address) => address && !this.#loadedAhead.has(address))
    for (const address of addresses) this.#loadedAhead.add(address)
    const loadSome = () => {
      for (const address of addresses.splice(0, 50)) new Image().src = address
      if (addresses.length > 0) requestIdleCallback(loadSome)
    }
    requestIdleCallback(loadSome)
  }

  #describe(payload: Record<string, unknown> | undefined, text = '', data: ParseData) {
    if (!payload) return undefined
    return { payload, list: this.getSwitchTextPayloadData(text, data).texSwitchPayloadArray }
  }
}

function splitEmoji(text: string): TextPayloadPart[] {
  const parts: TextPayloadPart[] = []
  const addText = (value: string) => value && parts.push({ type: 'text', value })
  let start = 0
  for (const { 0: key, index } of text.matchAll(/\[[^[\]]+\]/g)) {
    const emoji = EMOJI_CODES.get(key)
    if (!emoji) continue
    addText(text.slice(start, index))
    parts.push({ type: 'emoji', value: emoji.src, key })
    start = index + key.length
  }
  addText(text.slice(start))
  return parts
}

/** The channel's reactions carry their names in brackets already. */
function toReactionCodes(reactions: readonly unknown[] = []): EmojiCodes {
  const entries = reactions as { content: string; url?: string; thumbUrl?: string; id?: unknown }[]
  return toEmojiCodes(
    entries.map(({ content, url, thumbUrl, id }) => ({
      id: String(id),
      alt: content.slice(1, -1),
      src: url || thumbUrl || '',
    })),
  )
}
