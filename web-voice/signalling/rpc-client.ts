/*
 * Turns each operation of the voice service into a typed function that encodes a message, picks a
 * receiver and hands both to the inherited connection. Requests go through `ask`, which keeps them
 * until an answer or the timeout reaches the callback; reports go straight to `send_message` and
 * are not tracked. Notices run the other way: a function registers a reader and a callback under a
 * method, and the connection looks them up when a frame arrives. The only state added here is the
 * biz type, which room requests read at the moment of the call.
 */
import { encode } from '#common/voice/signalling/codec'
import { METHODS, NOTICES } from '#common/voice/signalling/methods'
import * as schema from '#common/voice/signalling/schema.js'
import { type AnswerCallback, type Read, RpcConnection, type Write } from './rpc-connection'

/**
 * Receivers for what is sent with `TO_GROUP`. The number goes into the address of the frame and,
 * through `send_message`, into the message id as well.
 */
const ROOMS = 434000
const AUDIO_CHANNEL_ROOMS = 2050000
const BROADCASTERS = 464000
const CONFIGURATIONS = 797000
const LOGS = 807000
const MONITORS = 815000
const SCHEDULES = 831000

const TO_GROUP = schema.RpcSendType.SEND_TYPE_RANDOMLY_WITHIN_GROUP
/** Has no name in the schema. */
const TO_ONE_SERVER = 4

/** Writes and reads a message of which no field matters. */
const noFields = () => ({})

/** All that a client asks of the voice service, and all that it hears from it unasked. */
export class RpcClient extends RpcConnection {
  /**
   * Read at each call and not when the fields below are built, so `set_biz_type` also redirects
   * functions that were handed out before.
   */
  #biz_type = 0

  /**
   * Private methods exist before the first field is initialised, which is why the fields can call
   * `#toRooms` and its siblings here. Were these arrow functions in fields, they would have to
   * stand above this line.
   */
  readonly join_channel = this.#toRooms(
    METHODS.join_channel,
    schema.writeJoinChannelRequest,
    schema.readJoinChannelResponse,
  )
  readonly leave_channel = this.#toRooms(
    METHODS.leave_channel,
    schema.writeLeaveChannelRequest,
    schema.readLeaveChannelResponse,
  )
  readonly mute = this.#toRooms(METHODS.mute, schema.writeMuteRequest, schema.readMuteResponse)
  readonly unmute = this.#toRooms(
    METHODS.unmute,
    schema.writeUnmuteRequest,
    schema.readUnmuteResponse,
  )
  /**
   * The answer has nothing to read, so the flag is all that the callback learns: false for an
   * answer, true for a timeout.
   */
  readonly user_keepalive = this.#toRooms(
    METHODS.user_keepalive,
    schema.writeUserKeepaliveMsg,
    noFields,
  )
  readonly query_user_info = this.#toRooms(METHODS.query_user_info, noFields, noFields)
  readonly send_notify_broadcast_msg = this.#toRooms(METHODS.notify_broadcast, noFields, noFields)

  /**
   * From here on the caller names the server as the first argument, ahead of the message.
   */
  readonly publish_stream = this.#toServer(
    METHODS.publish_stream,
    schema.writePublishStreamRequest,
    schema.readPublishStreamResponse,
  )
  readonly unpublish_stream = this.#toServer(
    METHODS.unpublish_stream,
    schema.writeUnpublishStreamRequest,
    schema.readUnpublishStreamResponse,
  )
  readonly subscribe_stream = this.#toServer(
    METHODS.subscribe_stream,
    schema.writeSubscribeStreamRequest,
    schema.readSubscribeStreamResponse,
  )
  readonly unsubscribe_stream = this.#toServer(
    METHODS.unsubscribe_stream,
    schema.writeUnsubscribeStreamRequest,
    schema.readUnsubscribeStreamResponse,
  )
  readonly webrtc_signal = this.#toServer(
    METHODS.webrtc_signal,
    schema.writeWebRtcSignal,
    schema.readWebRtcSignalResponse,
  )
  readonly builtin_version = this.#toServer(METHODS.version, noFields, schema.readVersionResponse)

  readonly broad_cast = this.#toGroup(
    BROADCASTERS,
    METHODS.broadcast,
    schema.writeBroadcastRequest,
    noFields,
  )
  readonly get_schedule_result = this.#toGroup(
    SCHEDULES,
    METHODS.zvrtc_gate_list,
    schema.writeZvrtcGateListRequest,
    schema.readZvrtcGateListResponse,
  )
  readonly query_stream_config = this.#toGroup(
    CONFIGURATIONS,
    METHODS.query_config_data,
    schema.writeQueryStreamConfigReq,
    schema.readQueryStreamConfigRes,
  )
  readonly query_new_media_config = this.#toGroup(
    CONFIGURATIONS,
    METHODS.query_new_media_config,
    schema.writeQueryNewMediaConfigReq,
    schema.readQueryNewMediaConfigRes,
  )

  /**
   * Reports take no callback, and their caller cannot tell whether one arrived.
   */
  readonly report_link_log = this.#report(
    LOGS,
    METHODS.report_link_log,
    schema.writeReportLinkLogReq,
  )
  readonly report_sdk_data = this.#report(
    MONITORS,
    METHODS.report_sdk_data,
    schema.writeReportSdkDataReq,
  )
  readonly report_link_key_event = this.#report(
    MONITORS,
    METHODS.report_link_key_event,
    schema.writeReportLinkKeyEventReq,
  )
  readonly report_error_code = this.#report(
    MONITORS,
    METHODS.report_link_journal,
    schema.writeReportLinkJournalReq,
  )

  /**
   * Handlers are kept by method, so registering a second callback replaces the first. They survive
   * `close`, which empties the maps of requests and seen notices but not this one.
   */
  readonly register_on_user_join_cb = this.#on(
    NOTICES.user_join_channel,
    schema.readNotifyUserJoinChannel,
  )
  readonly register_on_user_leave_cb = this.#on(
    NOTICES.user_leave_channel,
    schema.readNotifyUserLeaveChannel,
  )
  readonly register_on_webrtc_signal_cb = this.#on(NOTICES.webrtc_signal, schema.readWebRtcSignal)
  readonly register_on_publish_event_cb = this.#on(
    NOTICES.publisher_stream_event,
    schema.readPublisherStreamEvent,
  )
  /**
   * The callback gets an empty object: that the notice came is the whole news.
   */
  readonly register_on_subscribe_event_cb = this.#on(NOTICES.subscriber_stream_event, noFields)
  readonly register_on_notify_end_cb = this.#on(NOTICES.end, noFields)
  readonly register_on_notify_broadcast = this.#on(NOTICES.broadcast, schema.readNotifyBroadcast)
  readonly register_on_force_mute_voice_event_cb = this.#on(
    NOTICES.force_mute_voice_event,
    schema.readNotifyForceMuteVoiceEvent,
  )
  readonly register_on_force_channel_mute_voice_event_cb = this.#on(
    NOTICES.force_channel_mute_voice_event,
    schema.readChannelBaseInfo,
  )
  readonly register_on_mute_event_cb = this.#on(NOTICES.user_event, schema.readNotifyUserEvent)
  readonly register_on_vd_event_cb = this.#on(NOTICES.vd_event, schema.readBroadcastVdRequest)
  readonly register_on_kick_event_cb = this.#on(NOTICES.kick_event, schema.readKickEvent)
  readonly register_on_peer_sdk_event_cb = this.#on(
    NOTICES.peer_sdk,
    schema.readNotifyPeerSdkRequest,
  )

  /** Decides which servers have the rooms. */
  set_biz_type(biz_type: number): void {
    this.#biz_type = biz_type
  }

  get_rtc_room_group_id(): number {
    // After `set_biz_type(schema.BizType.BIZ_TYPE_AUDIO_CHANNEL)` a `join_channel` goes to
    // 2050000; with any other value it goes to 434000.
    const isAudioChannel = this.#biz_type === schema.BizType.BIZ_TYPE_AUDIO_CHANNEL
    return isAudioChannel ? AUDIO_CHANNEL_ROOMS : ROOMS
  }

  #toRooms<Message, Answer>(method: string, write: Write<Message>, read: Read<Answer>) {
    return (message: Message, cb?: AnswerCallback<Answer>) => {
      const receiver_id = this.get_rtc_room_group_id()
      // The message is encoded before `ask` runs, so a writer that throws leaves no pending
      // request behind.
      this.ask({ method, receiver_id, send_type: TO_GROUP }, encode(write, message), read, cb)
    }
  }

  #toServer<Message, Answer>(method: string, write: Write<Message>, read: Read<Answer>) {
    return (receiver_id: number, message: Message, cb?: AnswerCallback<Answer>) => {
      this.ask({ method, receiver_id, send_type: TO_ONE_SERVER }, encode(write, message), read, cb)
    }
  }

  #toGroup<Message, Answer>(
    receiver_id: number,
    method: string,
    write: Write<Message>,
    read: Read<Answer>,
  ) {
    return (message: Message, cb?: AnswerCallback<Answer>) => {
      this.ask({ method, receiver_id, send_type: TO_GROUP }, encode(write, message), read, cb)
    }
  }

  /** What nobody answers takes the first socket that is open. */
  #report<Message>(receiver_id: number, method: string, write: Write<Message>) {
    return (message: Message) => {
      const address = { method, receiver_id, send_type: TO_GROUP }
      // False means one socket is enough. Without an open socket the report is dropped, as nothing
      // queues it.
      this.send_message(address, encode(write, message), false)
    }
  }

  #on<Notice>(method: string, read: Read<Notice>) {
    // The reader travels with the callback, since a notice is decoded only once its handler is
    // found. A body that cannot be decoded never reaches `cb`.
    return (cb: (notice: Notice) => void) => this.handle(method, read, cb)
  }
}
