import { isEmptyObject, isNil, omitBy } from 'es-toolkit'
import { type Observable, Subject } from 'rxjs'
import { TYPES } from '#common/im/types'
import type { ApiEnvelope } from '#common/webapi/types'
import type { Lv2PermissionInfo } from '../channels/me/permission-services'
import { readPlace } from '../channels/visit/place'
import { MSG_TYPE } from '../im/element-numbers'
import type { ChatListMessage, IMRecord } from '../messages/chat-list-message'
import { readCustomData } from '../messages/custom-data'
import { replyStream } from '../services/reply-stream'
import { getSingleInstance } from '../services/service-look-up'
import { StreamServices } from '../services/streams'
import { Service } from '../signin/service-base'
import { http } from '../webapi/http'
import { type EditorState, editorSlice } from './editor-state'

/** A message that the user writes, with what only this client knows of it. */
export interface OwnMessage extends IMRecord {
  successID?: string | undefined
  errorReason?: string | undefined
  errorCode?: number | undefined
}

export interface OwnMessageNews {
  selfMessage: OwnMessage
  /** Its room, which the user may have left. */
  secondChannelId: number
}

type Id = number | string
type SlowMode = Pick<
  EditorState,
  'slowSpeedMode' | 'slowSpeedLimitTime' | 'slowSpeedModePlaceHolder'
>

const { setState, updateState, updateProgress, endProgress } = editorSlice.actions

/** What the input bar knows of its room, and the way of the user's own messages into the list. */
export class EditorServices extends Service {
  readonly #streams = getSingleInstance(StreamServices)
  readonly #ownMessages$ = new Subject<OwnMessageNews>()

  constructor() {
    super()
    this.#streams.subscribe('UPDATE_SUB_CHANNEL_INFO_REQ', (loading = true) =>
      this.updateState({ loading }),
    )
    this.#streams.subscribe('UPDATE_SUB_CHANNEL_INFO', (info) => {
      // Nobody has answered: what the user might do before, he may try now.
      if (isEmptyObject(info)) this.updateState({ loading: false, isAnswered: false })
      else {
        const answers = this.getStore().answers + 1
        this.updateState({ ...readRoom(info), loading: false, isAnswered: true, answers })
      }
    })
  }

  getStore = (): EditorState => this.getState().editorStore

  setState<Key extends keyof EditorState>(key: Key, value: EditorState[Key]): void {
    this.dispatch(setState({ key, value }))
  }

  updateState(changes: Partial<EditorState>): void {
    this.dispatch(updateState(changes))
  }

  /** In percent, by the message's id. */
  updateProgress(progress: Record<string, number>): void {
    this.dispatch(updateProgress(progress))
  }

  endProgress(id: string): void {
    this.dispatch(endProgress(id))
  }

  /** Takes what the server says after a message: from when on the user may write again. */
  updateSlowMode(result: Partial<SlowMode>): void {
    this.updateState(readSlowMode({ ...this.getStore(), ...omitBy(result, isNil) }))
  }

  reply(message: ChatListMessage): void {
    const { ID, successID, from: id, nick: name } = message
    const answered = { ...message, ID: successID || ID }
    this.setState('reply', { prefix: '@', id, name, message: answered })
  }

  /** The input bar asks first. */
  resend(message: ChatListMessage | undefined): void {
    if (!message) return
    const { ID, atUserList, payload } = message
    const isMention = message.type === TYPES.MSG_TEXT && atUserList.length > 0
    this.setState('reSendMessage', {
      ID,
      type: isMention ? MSG_TYPE.CustomTextAtElem : MSG_TYPE[message.type as keyof typeof MSG_TYPE],
      payload: { ...payload, ...(atUserList.length > 0 && { atUserList }) },
      customData: readCustomData(message),
    })
  }

  /** With `firstSend` the list goes to its end. */
  setSelfMessage(
    selfMessage: OwnMessage,
    { firstSend = false, secondChannelId = readPlace().secondChannelId } = {},
  ): void {
    if (firstSend) this.#streams.getStream('SEND_A_MESSAGE').next()
    this.#ownMessages$.next({ selfMessage, secondChannelId })
  }

  getSubscribe(): Observable<OwnMessageNews> {
    return this.#ownMessages$
  }

  /** The owner of a room has spoken there. */
  anchorSpeakDot(firstChannelId: Id, secondChannelId: Id): Observable<ApiEnvelope> {
    const fields = { firstChannelId, secondChannelId }
    return replyStream(http.post('/japi/channel/pc/chat/anchorSpeakDot', fields))
  }
}

const readSlowMode = (room: Partial<SlowMode>): SlowMode => ({
  slowSpeedMode: Number(room.slowSpeedMode ?? 0),
  slowSpeedLimitTime: Number(room.slowSpeedLimitTime ?? 0),
  slowSpeedModePlaceHolder: String(room.slowSpeedModePlaceHolder ?? ''),
})

const readRoom = (info: Lv2PermissionInfo) => ({
  ...readSlowMode(info),
  robotCmd: info.robotCmd ?? {},
  robotMsgMergeTime: Number(info.robotMsgMergeTime ?? 1),
})
