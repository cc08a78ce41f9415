import type { FastifyRequest } from 'fastify'
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, NOT_ALLOWED, Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Addresses, Feature, Platform } from '../hosts'
import { viewUser } from '../im/views'
import { drawFace, findKind, REACTION_KINDS } from '../reaction-kinds'
import { findSubChannel, mustView } from '../rights'
import { findMessage } from '../room-messages'
import { anyone } from '../signed-requests'
import type { Reaction } from '../state'

const PATH = '/japi/channel/pc/reaction'
const MOST_OWN = 10
const MOST_KINDS = 20
const STANDS_ALREADY = 13000
const GONE_ALREADY = 13001

const Message = { secondChannelId: Id, msgSeq: Id }
const Choice = v.object({ ...Message, declareEmoticonId: Id })
const People = v.object({ ...Choice.entries, current: Id, size: Id })
const Page = v.object({
  secondChannelId: Id,
  msgSeq: v.pipe(
    v.string(),
    v.transform((text) => text.split(',').map(Number)),
  ),
})

/** What members answer a message with, without writing. */
export const reactions: Feature = {
  main(host) {
    host.get<{ Params: { id: string } }>('/reaction/:id.svg', anyone, ({ params }, reply) => {
      const kind = findKind(Number(params.id))
      if (!kind) return reply.callNotFound()
      return reply.header('content-type', 'image/svg+xml').send(drawFace(kind.face))
    })
  },

  pc(host, platform) {
    const { addresses, state } = platform
    const reactionsTo = (subChannelId: number, sequence: number) =>
      state.reactions[subChannelId]?.[sequence] ?? []

    host.get(`${PATH}/config/emotionList`, () =>
      success({ emoList: REACTION_KINDS.map((kind) => describeKind(addresses, kind)) }),
    )

    host.get(`${PATH}/new/declareEmoticon/userSelectList`, (request) => {
      const uid = signedInCaller(state, request)
      const { secondChannelId, msgSeq } = checkFields(Page, request.query)
      mustView(state, uid, findSubChannel(state, secondChannelId))
      const found = msgSeq.flatMap((sequence) => {
        const emoList = reactionsTo(secondChannelId, sequence).map((reaction) => ({
          ...describe(reaction),
          hasClick: Number(reaction.people.some((person) => person.uid === uid)),
        }))
        return emoList.length > 0 ? [[sequence, { emoList }]] : []
      })
      return success(Object.fromEntries(found))
    })

    host.get(`${PATH}/new/declareEmoticon/messageSelectList`, (request) => {
      const uid = signedInCaller(state, request)
      const { secondChannelId, msgSeq, declareEmoticonId, current, size } = checkFields(
        People,
        request.query,
      )
      const room = findSubChannel(state, secondChannelId)
      mustView(state, uid, room)
      const { people = [] } =
        reactionsTo(secondChannelId, msgSeq).find(({ id }) => id === declareEmoticonId) ?? {}
      const records = people.slice((current - 1) * size, current * size).map((person) => {
        const user = viewUser(platform, person.uid, room.firstChannelId)
        return {
          uid: person.uid,
          hashUid: user.hashId,
          headUrl: user.avatar,
          nickname: user.nickname,
          channelNickname: user.channelNickname,
          time: person.time,
        }
      })
      return success({ total: people.length, size, current, records })
    })

    host.post(`${PATH}/new/declareEmoticon/opt/add`, (request) => {
      const { uid, id, list, tell } = openChoice(platform, request)
      const reaction = list.find((each) => each.id === id)
      const isGiven = (each: Reaction) => each.people.some((person) => person.uid === uid)
      if (reaction && isGiven(reaction))
        throw new Refusal(STANDS_ALREADY, '已有该表态，请勿重复表态')
      if (list.filter(isGiven).length >= MOST_OWN) {
        throw new Refusal(BAD_REQUEST, '你的表态数量已达上限')
      }
      if (!reaction && list.length >= MOST_KINDS) {
        throw new Refusal(BAD_REQUEST, '表态数量已达上限，无法添加新表态')
      }
      const person = { uid, time: Date.now() }
      if (reaction) reaction.people.push(person)
      else list.push({ id, people: [person] })
      tell()
      return success()
    })

    host.post(`${PATH}/new/declareEmoticon/opt/cancel`, (request) => {
      const { uid, id, list, tell } = openChoice(platform, request)
      const reaction = list.find((each) => each.id === id)
      const place = reaction?.people.findIndex((person) => person.uid === uid) ?? -1
      if (!reaction || place < 0) throw new Refusal(GONE_ALREADY, '该表态已取消')
      reaction.people.splice(place, 1)
      if (reaction.people.length === 0) list.splice(list.indexOf(reaction), 1)
      tell()
      return success()
    })
  },
}

const describeKind = (
  { main }: Addresses,
  { id, name }: Pick<(typeof REACTION_KINDS)[number], 'id' | 'name'>,
) => {
  const url = `${main}/reaction/${id}.svg`
  return { id, name, content: `[${name}]`, url, thumbUrl: url, showMsgType: 1, canUse: 1 }
}

const describe = ({ id, people }: Reaction) => ({
  declareEmoticonId: id,
  declareEmoticonContent: findKind(id)?.name ?? '',
  count: people.length,
})

/** The message's reactions, for a member who may change his own. */
function openChoice(platform: Platform, request: FastifyRequest) {
  const { chat, state } = platform
  const uid = signedInCaller(state, request)
  const { secondChannelId, msgSeq, declareEmoticonId: id } = checkFields(Choice, request.body)
  const { message, rights } = findMessage(platform, uid, secondChannelId, msgSeq)
  if (!rights.isMember) throw new Refusal(NOT_ALLOWED, '加入频道后可以表态')
  if (message.isRevoked) throw new Refusal(BAD_REQUEST, '该消息已被撤回')
  if (!findKind(id)) throw new Refusal(BAD_REQUEST, '该表态不存在')
  state.reactions[secondChannelId] ??= {}
  const room = state.reactions[secondChannelId]
  room[msgSeq] ??= []
  const list = room[msgSeq]
  const { firstChannelId } = findSubChannel(state, secondChannelId)
  /** One record for all: each client knows for itself what its user chose. */
  const tell = () =>
    chat.notifyRoom(secondChannelId, EnumBizType.MsgEmojiNew, {
      firstChannelId,
      secondChannelId,
      msgSeq,
      emHasClick: list.map(describe),
    })
  return { uid, id, list, tell }
}
