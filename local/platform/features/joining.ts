/*
 * Decides who gets into a channel or a room, and lets members leave. A client can ask which way in
 * the channel uses, and sends that type back with whatever it calls for: nothing, a reason or an
 * answer. The channel routes start with readPlace, which yields the caller and the channel; the
 * check of a room's password starts from the sub-channel instead. Joining either adds the member
 * at once or files an application, after mustBeWelcome has let the caller through.
 */
import type { FastifyRequest } from 'fastify'
import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { isExcluded } from '../channel-exclusions'
import { BAD_REQUEST, NOT_ALLOWED, Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature, Platform } from '../hosts'
import { apply, isPending } from '../join-applications'
import { addMember, endMembership } from '../membership'
import { findFirstChannel, findSubChannel, manages, mustView } from '../rights'
import type { FirstChannel, Application as SentApplication } from '../state'

const PATH = '/japi/channel/pc'

const Channel = v.object({ firstChannelId: Id })
const Application = v.object({
  ...Channel.entries,
  applyType: Id,
  verifyMsg: v.optional(v.string()),
  answer: v.optional(v.string()),
})
const Door = v.object({ secondChannelId: Id, password: v.string() })

/** What keeps somebody out of a channel, in its door as well as when he joins. */
export function mustBeWelcome(channel: FirstChannel, uid: number): void {
  if (isExcluded(channel, uid)) throw new Refusal(NOT_ALLOWED, '你已被该频道拉黑，无法加入')
  // isFanEnough fails only when fans is set, so the refusal code comes from there if it has one.
  if (!isFanEnough(channel, uid)) throw new Refusal(channel.fans?.refusal ?? NOT_ALLOWED, '')
}

/**
 * The list of fans counts only while the channel has no access setting. Once access is set, or if
 * there is no such list, everybody passes.
 */
const isFanEnough = ({ access, fans }: FirstChannel, uid: number) =>
  access !== undefined || !fans || fans.uids.includes(uid)

/** The ways into channels and rooms, and out of them. */
export const joining: Feature = {
  pc(host, platform) {
    const { state } = platform

    host.get(`${PATH}/accessApply/type/query`, (request) => {
      const { channel, uid } = readPlace(platform, request, request.query)
      const { access, applications = [] } = channel
      const isWaiting = (each: SentApplication) => each.uid === uid && isPending(each)
      // A channel without an access setting counts as type 1, here and when joining.
      const accessTypeId = access?.type ?? 1
      // For type 3 everybody gets the question, but the answer goes out only in managerSide, to
      // those who manage the channel.
      return success({
        firstChannelId: channel.id,
        userSide: {
          accessTypeId,
          ...(access?.type === 3 && { question: access.question }),
        },
        existValidApply: applications.some(isWaiting),
        ...(manages(state, uid, channel.id) && {
          managerSide: {
            accessTypeId,
            ...(access?.type === 3 && { question: access.question, answer: access.answer }),
          },
          unprocessedNum: applications.filter(isPending).length,
        }),
      })
    })

    host.post(`${PATH}/accessApply/apply/create`, (request) => {
      const { channel, uid } = readPlace(platform, request, request.body)
      const { applyType, verifyMsg, answer } = checkFields(Application, request.body)
      mustBeWelcome(channel, uid)
      const { access } = channel
      // The type the client sends must still be the current one. If it sent 1 and the channel has
      // since changed to 3, the user would otherwise be judged by a question he never saw.
      if (applyType !== (access?.type ?? 1))
        throw new Refusal(BAD_REQUEST, '加入方式已变更，请重试')
      // Type 2 stops here without addMember: the caller has only applied, and is no member yet.
      if (access?.type === 2) {
        if (!verifyMsg) throw new Refusal(BAD_REQUEST, '申请理由不能为空')
        apply(channel, { uid, message: verifyMsg })
        return success()
      }
      if (access?.type === 3 && answer !== access.answer) throw new Refusal(BAD_REQUEST, '答案错误')
      addMember(platform, channel.id, uid)
      return success()
    })

    host.get(`${PATH}/v3/first/user/role/query`, (request) => {
      const { channel, uid } = readPlace(platform, request, request.query)
      return success({ isDfans: isFanEnough(channel, uid), isSuperAdmin: false })
    })

    host.post(`${PATH}/first/exit`, (request) => {
      const { channel, uid } = readPlace(platform, request, request.body)
      if (uid === channel.ownerUid) throw new Refusal(NOT_ALLOWED, '频道主不能退出自己的频道')
      endMembership(platform, channel.id, uid)
      return success()
    })

    host.post(`${PATH}/second/preCheck`, (request) => {
      const uid = signedInCaller(state, request)
      const { secondChannelId, password } = checkFields(Door, request.body)
      const room = findSubChannel(state, secondChannelId)
      mustView(state, uid, room)
      // A room without a password lets any input pass.
      if (room.password && room.password !== password) throw new Refusal(BAD_REQUEST, '口令错误')
      return success()
    })
  },
}

function readPlace({ state }: Platform, request: FastifyRequest, fields: unknown) {
  const uid = signedInCaller(state, request)
  const { firstChannelId } = checkFields(Channel, fields)
  return { uid, channel: findFirstChannel(state, firstChannelId) }
}
