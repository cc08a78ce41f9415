/*
 * Adds cards for the links in new messages, and serves facts about a live room and a page that
 * plays a video. The main host listens to the chat and hands each message to addCards once the
 * current work is done. That looks for cards in the text, writes them into the message's custom
 * data and then notifies the channel, so readers who have the message already can learn of them.
 */
import { escape as escapeHtml } from 'es-toolkit'
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { ZVIMElemType } from '#common/engines/im-records'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature, Platform } from '../hosts'
import type { StoredMessage } from '../im/chat'
import { cardsOf, VIDEO_PAGE } from '../link-cards'
import { anyone } from '../signed-requests'
import { findLiveRoom } from './site-pages'

const Room = v.object({ roomId: Id })
/**
 * One plain name with a single dot, since it becomes part of the video's path: clip-1.mp4 passes,
 * a/b.mp4 and a.b.mp4 do not.
 */
const Video = v.object({ vid: v.pipe(v.string(), v.regex(/^[\w-]+\.\w+$/)) })

/** Reads the links of new texts, and shows what their cards lead to. */
export const linkCards: Feature = {
  pc(host, { state }) {
    host.get('/japi/channel/pc/common/room/info', (request) => {
      signedInCaller(state, request)
      const { roomId } = checkFields(Room, request.query)
      const room = findLiveRoom(state, roomId)
      if (!room) throw new Refusal(BAD_REQUEST, '直播间不存在')
      return success({ rid: roomId, nickName: room.streamer, showStatus: room.isLive ? 1 : 2 })
    })
  },

  main(host, platform) {
    platform.chat.listen((entry) => {
      // Readers have the message by then.
      if ('message' in entry) setImmediate(() => addCards(platform, entry.message))
    })

    // It may only say what it plays, and the client's frame that it is ready.
    host.get(VIDEO_PAGE, anyone, (request, reply) => {
      const { vid } = checkFields(Video, request.query)
      return reply.type('text/html; charset=utf-8').send(`<!doctype html>
<html lang="zh-CN">
  <meta charset="utf-8" />
  <title>视频</title>
  <style>html, body { height: 100%; margin: 0; background: #000 } video { width: 100%; height: 100% }</style>
  <video src="/video/${escapeHtml(vid)}" controls autoplay></video>
  <script>parent.postMessage({ type: 'ReadyMsg_video', data: { isLoaded: true } }, '*')</script>
</html>`)
    })
  },
}

function addCards(platform: Platform, message: StoredMessage): void {
  const { chat, state } = platform
  const { subChannelId: secondChannelId, sequence, uid, elements } = message
  const text = elements
    .map((each) => (each.elemType === ZVIMElemType.ZVIM_ELEM_TYPE_TEXT ? each.text : ''))
    .join(' ')
  const card = cardsOf(platform, uid, text)
  // The message may have been revoked in the time since it was sent, so this is read here and not
  // in the listener.
  if (card.length === 0 || message.isRevoked) return
  const customData = readRecord(message.cloudCustomData)
  // The other keys survive, and an older card is replaced, because card comes after the spread.
  const cloudCustomData = JSON.stringify({ ...customData, card: { data: card } })
  chat.amend(message, { cloudCustomData })
  const { firstChannelId = 0 } = state.subChannels[secondChannelId] ?? {}
  const { msgMergeType } = customData
  const notice = { firstChannelId, secondChannelId, msgSeq: sequence, card, msgMergeType }
  chat.notify({ firstChannelId }, EnumBizType.CardAnalysisNotice, notice)
}

/**
 * Text that can't be parsed counts as no custom data, so the card can still be added.
 */
function readRecord(text: string): Record<string, unknown> {
  try {
    return JSON.parse(text)
  } catch {
    return {}
  }
}
