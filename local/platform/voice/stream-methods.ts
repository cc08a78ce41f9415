/*
 * Connects the signalling calls for publishing and subscribing to the `VoiceStreams` that hold the
 * actual connections. Each handler first looks up the caller's stay in the voice rooms from
 * `base_info`, then passes it on with the stream id or the decoded SDP offer. Starting something
 * demands a stay, while stopping something quietly succeeds without one. The service's SDP answer
 * and candidates return to the client as bytes.
 */
import { bytesToText, textToBytes } from '#common/voice/signalling/codec'
import { METHODS } from '#common/voice/signalling/methods'
import {
  type BaseInfo,
  ReportErrorCode,
  readPublishStreamRequest,
  readSubscribeStreamRequest,
  readUnpublishStreamRequest,
  readUnsubscribeStreamRequest,
  writePublishStreamResponse,
  writeSubscribeStreamResponse,
  writeUnpublishStreamResponse,
  writeUnsubscribeStreamResponse,
} from '#common/voice/signalling/schema.js'
import { BAD_REQUEST, Refusal } from '../envelope'
import type { Platform } from '../hosts'
import { streamServerIds as servers } from './schedule'
import type { SoundLine } from './sound'
import type { VoiceStreams } from './streams'

/** How sound gets to the service and from it. */
export function answerStreamMethods(platform: Platform, streams: VoiceStreams): void {
  const { signalAgents: agents, voiceRooms } = platform
  // Throws for a caller who is in no room, before any connection is opened on his behalf.
  const mustStay = (info: BaseInfo | undefined) => {
    const stay = voiceRooms.find(info)
    if (stay) return stay
    throw new Refusal(BAD_REQUEST, '你不在语音子频道中')
  }

  agents.answer(METHODS.publish_stream, {
    servers,
    read: readPublishStreamRequest,
    write: writePublishStreamResponse,
    async answer({ base_info, sdp_info }) {
      const { id, line } = await streams.publish(mustStay(base_info), bytesToText(sdp_info?.sdp))
      return { stream_id: id, ...describe(line) }
    },
  })

  agents.answer(METHODS.unpublish_stream, {
    servers,
    read: readUnpublishStreamRequest,
    write: writeUnpublishStreamResponse,
    // Whoever has already left gets the same empty reply, so a late or repeated call does no harm.
    // `unpublish` itself ignores ids of streams that belong to another stay.
    answer({ base_info, stream_id }) {
      const stay = voiceRooms.find(base_info)
      if (stay) streams.unpublish(stay, stream_id)
      return {}
    },
  })

  agents.answer(METHODS.subscribe_stream, {
    servers,
    read: readSubscribeStreamRequest,
    write: writeSubscribeStreamResponse,
    async answer({ base_info, stream_id, sdp_info }) {
      const stay = mustStay(base_info)
      const line = await streams.listen(stay, stream_id, bytesToText(sdp_info?.sdp))
      // `listen` gives undefined when the stream has ended or belongs to another room. That
      // becomes a result code in a normal response, whereas a missing stay is thrown as a refusal.
      return line
        ? describe(line)
        : { result: ReportErrorCode.ET_STREAMSERVER_SUBSCRIBE_STREAM_ERROR }
    },
  })

  agents.answer(METHODS.unsubscribe_stream, {
    servers,
    read: readUnsubscribeStreamRequest,
    write: writeUnsubscribeStreamResponse,
    answer({ base_info, stream_id }) {
      const stay = voiceRooms.find(base_info)
      if (stay) streams.ignore(stay, stream_id)
      return {}
    },
  })
}

/**
 * Every candidate is assigned to the first media section, index 0. The candidate texts keep their
 * leading `a=`, as they are cut from the SDP as whole lines.
 */
const describe = ({ sdp, candidates }: SoundLine) => ({
  sdp_info: { sdp: textToBytes(sdp) },
  ice_candidates: candidates.map((candidate) => ({
    sdp: textToBytes(candidate),
    sdp_mid: textToBytes('0'),
    sdp_mline_index: 0,
  })),
})
