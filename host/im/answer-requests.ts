/*
 * Binds the page's IM channels to the engine driver. Each channel is registered with a schema and
 * a handler, and the handler gets only what the schema lets through. Its result or failure travels
 * back as "resolved" or "rejected", while a caller other than the main window is turned away
 * before that wrapping.
 */
import * as v from 'valibot'
import type { NativeIMMessage } from '#common/engines/im-records'
import { toBytes } from '#common/im/utf8'
import type { HostCalls } from '#common/ipc/host-channels'
import { type IMInvokeReply, type ImRequests, IPC_IM_EVENT } from '#common/ipc/im'
import { answer } from '../ipc/answer'
import { checkedRequest } from '../ipc/checked-request'
import { logger } from '../logs/logger'
import type { ZVIMPRroxy } from './engine-driver'

const id = v.string()
const topic = v.object({ groupID: id, topicID: id })
/**
 * Anything but a number counts as absent instead of rejecting the request, so the driver's own
 * default applies: 25 for the plain list, 40 for the hopping one.
 */
const count = v.fallback(v.optional(v.number()), undefined)
/** The engine gets back a record of its own, whose fields are its business. */
const foundMessage = v.custom<NativeIMMessage>(
  (value) => typeof value === 'object' && value !== null && 'msgID' in value,
)
/**
 * Hands on a bigint whatever the form: "9" becomes 9n, while 1.5 is refused. A number above 2^53 -
 * 1 is refused too, as it may already have lost its last digits; such a value has to come as text
 * or bigint.
 */
const wholeNumber = v.pipe(
  v.union([v.bigint(), v.pipe(v.number(), v.safeInteger()), v.pipe(v.string(), v.digits())]),
  v.transform((value) => BigInt(value)),
)

export function answerRequests(im: ZVIMPRroxy) {
  ipcOnInvoke(
    IPC_IM_EVENT.IM_CREATE,
    v.object({ SDKAppID: v.number(), env: v.optional(v.number(), 2) }),
    (options) => {
      // Throws when the engine cannot be made, and the page then gets "rejected" instead of true.
      im.create(options)
      return true as const
    },
  )
  // A `Login` error comes back as a resolved value, since the driver returns it. Only a failure to
  // make the engine or to sign out the previous user rejects.
  ipcOnInvoke(
    IPC_IM_EVENT.IM_LOGIN,
    v.object({ userHashId: id, shortToken: v.string(), userId: v.union([id, v.number()]) }),
    ({ userHashId, shortToken, userId }) => im.login({ userHashId, shortToken, uid: userId }),
  )
  ipcOnInvoke(IPC_IM_EVENT.IM_CLEAR, v.unknown(), () => im.clearInnerState())

  ipcOnInvoke(IPC_IM_EVENT.IM_GET_JOINED_COMMUNITY_LIST, v.unknown(), () =>
    im.GetJoinedCommunityList(),
  )
  ipcOnInvoke(IPC_IM_EVENT.IM_GET_TOPIC_LIST, v.object({ groupID: id }), (group) =>
    im.getTopicList(group),
  )
  ipcOnInvoke(IPC_IM_EVENT.IM_SET_TOPIC_ACTIVE, topic, (topic) => im.setTopicActive(topic))
  ipcOnInvoke(IPC_IM_EVENT.IM_SET_TOPIC_DE_ACTIVE, v.unknown(), () => im.deactiveTopic())
  ipcOnInvoke(IPC_IM_EVENT.IM_SET_MESSAGE_READ, id, (topicID) => im.setMessageRead(topicID))
  ipcOnInvoke(IPC_IM_EVENT.IM_SET_MESSAGE_BATCH_READ, id, (groupID) => im.setMessageRead(groupID))

  ipcOnInvoke(IPC_IM_EVENT.IM_GET_MESSAGE_LIST, v.object({ topicID: id, count }), (request) =>
    im.getMessageList(request),
  )
  ipcOnInvoke(
    IPC_IM_EVENT.IM_GET_MESSAGE_HOPPING_LIST,
    v.object({ topicID: id, count, direction: v.number(), sequence: wholeNumber }),
    (request) => im.getMessageListHopping(request),
  )
  ipcOnInvoke(IPC_IM_EVENT.IM_ON_FIND_MSG, v.array(id), (ids) => im.findMessages(ids))
  ipcOnInvoke(IPC_IM_EVENT.IM_REVOKE_MSG, foundMessage, (message) => im.revokeMessage(message))
  ipcOnInvoke(IPC_IM_EVENT.IM_SEND_MESSAGE, v.unknown(), (request) => im.sendMessage(request))

  // Echoes the value without touching the engine, so it works before one is made.
  ipcOnInvoke(IPC_IM_EVENT.IM_PING_PONG, v.unknown(), (value) => value)
  ipcOnInvoke(
    IPC_IM_EVENT.IM_PCU,
    v.object({ type: v.string(), data: v.string() }),
    ({ type, data }) => im.setHeartbeatData(type, toBytes(data)),
  )
}

/** Answers the main window's page. Whatever goes wrong with its request travels as "rejected". */
function ipcOnInvoke<Channel extends keyof ImRequests, Request>(
  channel: Channel,
  shape: v.GenericSchema<unknown, Request>,
  handler: (
    request: Request,
  ) => ReturnType<ImRequests[Channel]> | Promise<ReturnType<ImRequests[Channel]>>,
) {
  answer(channel, async (caller, request?: unknown) => {
    if (caller.name !== 'mainWindow') throw new Error(`"${channel}" is for the main window only`)
    // The check runs inside the task, so a wrong shape ends as "rejected" just like a failing
    // handler.
    const reply = await outcome(channel, () => handler(checkedRequest(shape, request)))
    return reply as ReturnType<HostCalls[Channel]>
  })
}

async function outcome<Value>(
  channel: string,
  task: () => Value | Promise<Value>,
): Promise<IMInvokeReply<Value>> {
  try {
    // Awaited inside the try, so that a rejected promise is caught as well as a direct throw.
    return { type: 'resolved', payload: await task() }
  } catch (error) {
    logger.error(`[${channel}]`, error)
    // The message of a plain Error is not enumerable, so it arrives as "{}", while an engine
    // failure keeps its fields. `?? {}` covers a rejection with undefined, for which
    // `JSON.stringify` gives no text.
    return { type: 'rejected', payload: JSON.stringify(error ?? {}) }
  }
}
