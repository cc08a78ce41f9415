import type { FastifyRequest } from 'fastify'
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { postLine } from '../im/post-line'
import { findSubChannel, mustManageSubChannel, mustView } from '../rights'
import type { Pins, State } from '../state'

const Room = { secondChannelId: Id }
const Page = v.object({ ...Room, page: Id, size: Id })
const Message = v.object({ ...Room, msgSeq: Id })

/** One message stands above its room, and those before it can be looked up. */
export const pins: Feature = {
  pc(host, platform) {
    const { chat, state } = platform

    host.get('/japi/channel/ext/pc/chat/topMsgList', (request) => {
      const { current } = readPins(state, request)
      return success({ currentTopMsg: toRecord(current) })
    })

    host.get('/japi/channel/ext/pc/chat/topMsgLogList', (request) => {
      const { current, earlier } = readPins(state, request)
      const { page, size } = checkFields(Page, request.query)
      return success({
        total: earlier.length,
        current: page,
        size,
        pages: Math.ceil(earlier.length / size),
        currentTopMsg: toRecord(current),
        topMsgLogList: earlier.slice((page - 1) * size, page * size).map(toRecord),
      })
    })

    host.get('/japi/channel/ext/pc/chat/checkTopMsg', (request) => {
      const { msgSeq, pins } = findPin(state, request, request.query)
      return success({
        currentTopMsgSeq: pins.current ?? null,
        isTopMsgLog: pins.earlier.includes(msgSeq),
      })
    })

    host.post('/japi/channel/ext/pc/chat/top', (request) => {
      const { msgSeq, pins, uid, subChannel } = findPin(state, request, request.body)
      const message = chat.find(subChannel.id, msgSeq)
      if (!message || message.isRevoked) throw new Refusal(BAD_REQUEST, '该消息已被撤回')
      replaceCurrent(pins, msgSeq)
      postLine(platform, uid, {
        room: subChannel.id,
        bizType: EnumBizType.TopMessage,
        data: { seqList: [{ msgSeq }], currentMsgSeq: msgSeq },
      })
      return success()
    })

    host.post('/japi/channel/ext/pc/chat/cancelTop', (request) => {
      const { msgSeq, pins, subChannel } = findPin(state, request, request.body)
      if (pins.current !== msgSeq) throw new Refusal(BAD_REQUEST, '该消息未被置顶')
      replaceCurrent(pins, undefined)
      const { id: secondChannelId, firstChannelId } = subChannel
      const room = { firstChannelId, secondChannelId }
      chat.notify({ firstChannelId }, EnumBizType.SetTopChanged, room)
      return success()
    })

    host.post('/japi/channel/ext/pc/chat/removeTopMsgLog', (request) => {
      const { msgSeq, pins } = findPin(state, request, request.body)
      pins.earlier = pins.earlier.filter((sequence) => sequence !== msgSeq)
      return success()
    })
  },
}

const toRecord = (msgSeq: number | undefined) => (msgSeq ? { msgSeq } : null)

/** Whoever may view a room sees its pins. */
function readPins(state: State, request: FastifyRequest): Pins {
  const { secondChannelId } = checkFields(v.object(Room), request.query)
  mustView(state, signedInCaller(state, request), findSubChannel(state, secondChannelId))
  return state.pins[secondChannelId] ?? { earlier: [] }
}

/** For whoever manages the room. */
function findPin(state: State, request: FastifyRequest, fields: unknown) {
  const { secondChannelId, msgSeq } = checkFields(Message, fields)
  const subChannel = findSubChannel(state, secondChannelId)
  const uid = mustManageSubChannel(state, request, subChannel)
  state.pins[secondChannelId] ??= { earlier: [] }
  return { msgSeq, pins: state.pins[secondChannelId], uid, subChannel }
}

function replaceCurrent(pins: Pins, msgSeq: number | undefined): void {
  const earlier = pins.current ? [pins.current, ...pins.earlier] : pins.earlier
  pins.earlier = earlier.filter((sequence) => sequence !== msgSeq)
  if (msgSeq) pins.current = msgSeq
  else delete pins.current
}
