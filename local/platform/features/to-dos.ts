/*
 * Carries a to-do through its life: a manager sets one on a message, members view and confirm it,
 * and it ends by a manager's hand or at its deadline. Routes for an existing to-do reach it
 * through findToDo, which checks the caller, his view of the room and the to-do's place in it;
 * findManaged adds the right to manage. The record found is the one in the shared state, so routes
 * change it in place and send their notices afterwards.
 */
import type { FastifyRequest } from 'fastify'
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, NOT_ALLOWED, Refusal, success } from '../envelope'
import { everySecond } from '../every-second'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature, Platform } from '../hosts'
import { postLine } from '../im/post-line'
import { viewUser } from '../im/views'
import { findSubChannel, mustManageSubChannel, mustView } from '../rights'
import { findMessage } from '../room-messages'
import type { State, ToDo } from '../state'
import {
  addToDo,
  endDueToDos,
  hasToDo,
  newsOf,
  openToDosIn,
  placeOf,
  statusFor,
  ToDoAction,
  toDoTimes,
} from '../to-dos'

const PATH = '/japi/channel/pc/todo'

const NewToDo = v.object({ secondChannelId: Id, seqId: Id, endTime: Id })
const Known = v.object({ secondChannelId: Id, todoId: Id })
/**
 * Id admits digits only, so neither number can be negative, which slice would count from the end
 * of the list.
 */
const Page = v.object({ offset: Id, limit: Id })

const toSeconds = (time: number) => Math.floor(time / 1000)

/** Managers of a room ask its members to confirm a message until a deadline. */
export const toDos: Feature = {
  pc(host, platform) {
    const { chat, state } = platform
    everySecond(host, platform, () => endDueToDos(platform))

    const tellRoom = (toDo: ToDo, uid: number, action: number) =>
      postLine(platform, uid, {
        room: toDo.subChannelId,
        bizType: EnumBizType.TodoReminder,
        data: newsOf(state, toDo, action),
      })

    host.post(`${PATH}/create`, (request) => {
      const { secondChannelId, seqId, endTime } = checkFields(NewToDo, request.body)
      const uid = mustManageSubChannel(state, request, findSubChannel(state, secondChannelId))
      const { message } = findMessage(platform, uid, secondChannelId, seqId)
      if (message.isRevoked) throw new Refusal(BAD_REQUEST, '该消息已被撤回')
      // The client picks a deadline by its type, and the duration of that entry is added to the
      // present time below. An unknown type is refused.
      const time = toDoTimes.find(({ type }) => type === endTime)
      if (!time) throw new Refusal(BAD_REQUEST, '请选择到期时间')
      // Sequences are compared within this room only, so an equal one in another room is no
      // obstacle.
      if (openToDosIn(state, secondChannelId).some(({ sequence }) => sequence === seqId)) {
        throw new Refusal(BAD_REQUEST, '该消息已是待办')
      }
      const toDo = addToDo(state, {
        subChannelId: secondChannelId,
        sequence: seqId,
        endsAt: Date.now() + time.duration,
      })
      tellRoom(toDo, uid, ToDoAction.set)
      return success({ todoId: toDo.id })
    })

    host.get(`${PATH}/detail`, (request) => {
      const { toDo, uid } = findToDo(state, request, request.query)
      return success({
        todoId: toDo.id,
        userStatus: statusFor(toDo, uid),
        endTime: toSeconds(toDo.endsAt),
        seqId: toDo.sequence,
        ...describeEnd(platform, toDo),
      })
    })

    host.get(`${PATH}/doneUserList`, (request) => {
      // Offset 20 with limit 20 gives the 21st to the 40th confirmation. Past the end the records
      // are empty, while total still counts all of them.
      const { offset, limit } = checkFields(Page, request.query)
      const { toDo } = findManaged(state, request, request.query)
      return success({
        total: toDo.done.length,
        // In the order of their confirmations, so that a new one moves no page.
        records: toDo.done.slice(offset, offset + limit).map(({ uid, time }) => {
          // These two go out under other names, so they are taken out before the rest is spread;
          // otherwise clients would get both spellings.
          const { hashId, nickname, ...person } = viewMember(platform, toDo, uid)
          return { uid, hashUid: hashId, nickName: nickname, ...person, doneTime: toSeconds(time) }
        }),
      })
    })

    host.post(`${PATH}/viewTodo`, (request) => {
      const { toDo, uid } = findToDo(state, request, request.body)
      // Each user is noted once, however often he opens the to-do.
      if (!toDo.seenBy.includes(uid)) toDo.seenBy.push(uid)
      return success()
    })

    host.post(`${PATH}/finishTodo`, (request) => {
      const { isMember, toDo, uid } = findToDo(state, request, request.body)
      // The right to view a room does not make a member: guests may pass findToDo and are stopped
      // here.
      if (!isMember) throw new Refusal(NOT_ALLOWED, '加入频道后才能确认')
      if (toDo.end) throw new Refusal(BAD_REQUEST, '该待办已结束')
      // A repeated confirmation keeps the first time and place in the list, and is still answered
      // as a success with the same count.
      if (toDo.done.every((each) => each.uid !== uid)) toDo.done.push({ uid, time: Date.now() })
      const counted = { ...placeOf(state, toDo), todoFinishNum: toDo.done.length }
      chat.notifyRoom(toDo.subChannelId, EnumBizType.TodoReminderFinishNum, counted)
      // Asked after the confirmation is recorded, so that it is taken into account when the user
      // is told that nothing is left for him in this room.
      if (!hasToDo(state, uid, toDo.subChannelId)) {
        chat.notify({ uid }, EnumBizType.TodoAllFinished, placeOf(state, toDo))
      }
      return success(counted)
    })

    host.post(`${PATH}/end`, (request) => {
      const { toDo, uid } = findManaged(state, request, request.body)
      // An end is final: without this check a second request would replace who ended the to-do and
      // when.
      if (toDo.end) throw new Refusal(BAD_REQUEST, '该待办已结束')
      toDo.end = { by: uid, time: Date.now() }
      tellRoom(toDo, uid, ToDoAction.ended)
      return success()
    })
  },
}

/** Whoever may view a room sees its to-dos. */
function findToDo(state: State, request: FastifyRequest, fields: unknown) {
  const { secondChannelId, todoId } = checkFields(Known, fields)
  const uid = signedInCaller(state, request)
  // The right to view comes before the lookup, so a caller without it gets the same answer whether
  // or not the to-do exists.
  const { isMember } = mustView(state, uid, findSubChannel(state, secondChannelId))
  const toDo = state.toDos[todoId]
  // An unknown id gives undefined, which never equals the room's number, so it is refused just
  // like a to-do of another room.
  if (toDo?.subChannelId !== secondChannelId) throw new Refusal(BAD_REQUEST, '该待办不存在')
  return { isMember, toDo, uid }
}

function findManaged(state: State, request: FastifyRequest, fields: unknown) {
  const found = findToDo(state, request, fields)
  mustManageSubChannel(state, request, findSubChannel(state, found.toDo.subChannelId))
  return found
}

const viewMember = (platform: Platform, { subChannelId }: ToDo, uid: number) =>
  viewUser(platform, uid, platform.state.subChannels[subChannelId]?.firstChannelId)

function describeEnd(platform: Platform, toDo: ToDo) {
  if (!toDo.end) return { status: 0 }
  const { by, time } = toDo.end
  // An end without a person is the deadline's. So 0 is open, 1 has run out, and 2 was ended by
  // somebody, whose names are then added.
  if (!by) return { status: 1 }
  const { hashId, nickname, channelNickname } = viewMember(platform, toDo, by)
  return {
    status: 2,
    stopTime: toSeconds(time),
    stopHashUid: hashId,
    stopNickName: nickname,
    channelNickname,
  }
}
