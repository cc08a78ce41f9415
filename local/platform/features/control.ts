/*
 * Registers POST endpoints under `/local/control/` by which tests drive the platform from outside:
 * they cause faults, post and alter chat, change members, mutes and rooms, and read back what was
 * recorded. Each order runs through one wrapper, which refuses requests with an origin, hands the
 * body to a handler and puts the result in a success envelope. Handlers that need input check the
 * body against one of the schemas at the top, then work on the shared platform objects. Where an
 * order names a message, account, room, to-do or lottery that can't be found, the handler throws a
 * `Refusal` before it changes anything.
 */
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { ZVIMElemType } from '#common/engines/im-records'
import type { Draft } from '#common/im/protocol'
import { addSubChannel } from '../channel-layout'
import { fillChannel } from '../crowd'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { readMessageId } from '../im/ids'
import { newDraft } from '../im/new-draft'
import { revokeMessage } from '../im/revoke'
import { drawLottery } from '../lotteries'
import { addMember, endMembership } from '../membership'
import { openSession } from '../sessions'
import type { SubChannel } from '../state'
import { changeSettings } from '../sub-channel-settings'
import { endDueToDos } from '../to-dos'
import { noticeNames } from '../voice/notices'
import { agentPaths } from '../voice/schedule'
import { notMuted } from './members'
import { deleteRoom } from './sub-channel-settings'

/**
 * Spread into the schemas of faults that are counted. An order that names no `times` hands 1 to
 * `faults`.
 */
const calls = { path: v.string(), times: v.optional(v.number(), 1) }
const Delay = v.object({ ...calls, milliseconds: v.number() })
const Status = v.object({ ...calls, status: v.number() })
const Failure = v.object({ ...calls, error: v.number(), msg: v.string() })
const Cut = v.object(calls)
/**
 * Has no `times`: holding a path and releasing it are two separate orders, not a matter of counted
 * calls.
 */
const Held = v.object({ path: v.string() })
const Member = v.object({
  hashId: v.string(),
  nickname: v.string(),
  avatar: v.string(),
  channelNickname: v.string(),
})
const members = v.array(Member)
/**
 * `to` is one user, one channel or everybody. The `type` decides which other fields are required:
 * invited and kicked members need an `operator`, while those who entered or left do not.
 */
const News = v.object({
  to: v.union([
    v.object({ uid: v.number() }),
    v.object({ firstChannelId: v.number() }),
    v.literal('all'),
  ]),
  announcement: v.variant('type', [
    v.object({ type: v.literal('notice'), bizType: v.number(), data: v.unknown() }),
    v.object({ type: v.literal('topicCreated'), topicId: v.string() }),
    v.object({ type: v.literal('topicsDeleted'), topicIds: v.array(v.string()) }),
    v.object({ type: v.picklist(['membersEntered', 'membersLeft']), members }),
    v.object({ type: v.picklist(['membersInvited', 'membersKicked']), members, operator: Member }),
  ]),
})
const Edit = v.object({ messageId: v.string(), text: v.string() })
/**
 * All content fields are optional here, so a post may name several or none; `post-messages`
 * settles which one counts.
 */
const Posts = v.object({
  subChannelId: v.number(),
  posts: v.array(
    v.object({
      uid: v.number(),
      text: v.optional(v.string()),
      data: v.optional(v.unknown()),
      element: v.optional(v.looseObject({ elemType: v.number() })),
      customData: v.optional(v.record(v.string(), v.unknown())),
      atUserList: v.optional(v.array(v.string())),
      time: v.optional(v.number()),
    }),
  ),
})
/**
 * The fixed part of a custom element. It is spread into a new object for each post, so the shared
 * one stays as it is.
 */
const emptyCustom = { elemType: ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM, msgType: '', desc: '' } as const
const Revoke = v.object({ messageId: v.string(), uid: v.number() })
const SlowMode = v.object({ subChannelId: v.number(), seconds: v.number() })
const Room = v.object({ subChannelId: v.number() })
const Signature = v.object({ ...Room.entries, command: v.record(v.string(), v.unknown()) })
const KnownLottery = v.object({ lotteryId: v.number() })
const Config = v.record(v.string(), v.unknown())
const Update = v.object({ version: v.string(), isDamaged: v.boolean() })
const User = v.object({ uid: v.number() })
const Membership = v.object({ ...User.entries, firstChannelId: v.number() })
const Crowd = v.object({ firstChannelId: v.number(), count: v.number() })
const Mute = v.object({ ...User.entries, muteReason: v.string(), muteTime: v.string() })
const RunningClient = v.object({
  kind: v.picklist(['pcClient', 'toolClient']),
  uid: v.optional(v.number()),
})
const Agent = v.object({ place: v.number(), seconds: v.number() })
const VoiceNotice = v.object({
  ...User.entries,
  name: v.picklist(noticeNames),
  notice: v.string(),
})
const KnownToDo = v.object({ todoId: v.number() })
const Outage = v.object({ uid: v.optional(v.number()), seconds: v.optional(v.number()) })

/** What tests order; `control-client.ts` is the other end. */
export const control: Feature = {
  main(host, platform) {
    const { beacons, chat, faults, sockets, state, waiting } = platform
    const { signalAgents, voiceRooms } = platform
    // The result of `act` goes to `success` without being awaited, so what an order reports has to
    // be there when `act` returns. A `Refusal` thrown in `act` leaves before any success envelope
    // is built.
    const order = (name: string, act: (body: unknown) => unknown) =>
      host.post(`/local/control/${name}`, ({ headers, body }) => {
        // Browsers send an origin with every POST, so no page gets past this.
        if (headers.origin !== undefined) throw new Refusal(BAD_REQUEST, 'Not for pages')
        return success(act(body))
      })

    order('delay', (body) => {
      const { path, times, milliseconds } = checkFields(Delay, body)
      faults.delay(path, times, milliseconds)
    })
    order('hold', (body) => faults.hold(checkFields(Held, body).path))
    order('release', (body) => faults.release(checkFields(Held, body).path))
    // `status`, `error` and `cut` all end in `faults.answer` and differ in its last argument: a
    // bare status, a whole envelope, or the word 'cut'.
    order('status', (body) => {
      const { path, times, status } = checkFields(Status, body)
      faults.answer(path, times, { status })
    })
    order('error', (body) => {
      const { path, times, error, msg } = checkFields(Failure, body)
      faults.answer(path, times, { envelope: { error, msg, data: null } })
    })
    order('cut', (body) => {
      const { path, times } = checkFields(Cut, body)
      faults.answer(path, times, 'cut')
    })
    order('announce', (body) => {
      const { to, announcement } = checkFields(News, body)
      chat.announce(to, announcement)
    })
    // An id holds both the sub-channel and the sequence within it, and the lookup needs the pair.
    // Throwing here spares the orders that revoke and edit a check of their own.
    const findMessage = (messageId: string) => {
      const { subChannelId, sequence } = readMessageId(messageId)
      const message = chat.find(subChannelId, sequence)
      if (!message) throw new Refusal(BAD_REQUEST, `No message ${messageId}`)
      return message
    }
    order('post-messages', (body) => {
      const { subChannelId, posts } = checkFields(Posts, body)
      for (const post of posts) {
        // The defaults are worked out anew for each post, so those without a `time` get the moment
        // of their own turn in the loop, not one moment for the whole list.
        const { uid, text, data, element, customData, atUserList = [], time = Date.now() } = post
        // An `element` wins over `data`, and `data` over `text`. With `data` of `{ a: 1 }` the
        // message is a custom one that carries the string `{"a":1}`; with none of the three it is
        // a text message with empty text. Null counts as given `data`, since the test is for
        // undefined alone. The cast is needed because the schema checks no more of an element than
        // its numeric `elemType`.
        const draft = newDraft({
          clientTime: time,
          atUserList,
          cloudCustomData: customData ? JSON.stringify(customData) : '',
          elements: [
            element
              ? (element as Draft['elements'][number])
              : data === undefined
                ? { elemType: ZVIMElemType.ZVIM_ELEM_TYPE_TEXT, text: text ?? '' }
                : { ...emptyCustom, data: JSON.stringify(data) },
          ],
        })
        chat.post(uid, subChannelId, draft, { time, isSent: false })
      }
    })
    order('revoke-message', (body) => {
      const { messageId, uid } = checkFields(Revoke, body)
      revokeMessage(platform, findMessage(messageId), uid, false)
    })
    order('edit-message', (body) => {
      const { messageId, text } = checkFields(Edit, body)
      // The edit hands over a single text element, whatever kind of message the id belongs to.
      chat.change(findMessage(messageId), {
        elements: [{ elemType: ZVIMElemType.ZVIM_ELEM_TYPE_TEXT, text }],
      })
    })
    order('disconnect', (body) => {
      const { uid, seconds } = checkFields(Outage, body)
      // Without a `uid` the cut is for all. `??` gives way to null and undefined alone, so a `uid`
      // of 0 would still mean one user.
      sockets.cut(uid ?? 'all', seconds)
    })
    order('stop-agent', (body) => {
      const { place, seconds } = checkFields(Agent, body)
      // `place` picks an entry of `agentPaths`; the path then stands where `disconnect` passes a
      // user id.
      sockets.cut(agentPaths[place] ?? '', seconds)
    })
    order('tell-voice', (body) => {
      const { uid, name, notice } = checkFields(VoiceNotice, body)
      // The signal is addressed to a stay, not to a user, so the user has to be in a voice room
      // first. The bytes of the notice travel as base64 because JSON has no form for them: `AQI=`
      // becomes the two bytes 1 and 2.
      const stay = voiceRooms.stayOf(uid)
      if (!stay) throw new Refusal(BAD_REQUEST, `${uid} is in no voice room`)
      signalAgents.send(stay, name, Buffer.from(notice, 'base64'))
    })
    // Goes to the whole first channel, not just to those in the room; the payload names the room
    // as `secondChannelId`.
    const tellMembers = ({ id, firstChannelId }: SubChannel, bizType: number) =>
      chat.notify({ firstChannelId }, bizType, { firstChannelId, secondChannelId: id })
    order('slow-mode', (body) => {
      const { subChannelId, seconds } = checkFields(SlowMode, body)
      const subChannel = state.subChannels[subChannelId]
      if (!subChannel) throw new Refusal(BAD_REQUEST, `No sub-channel ${subChannelId}`)
      // What `changeSettings` yields are the business types to announce, one notice for each. If
      // it yields none, this order announces nothing.
      for (const notice of changeSettings(state, subChannel, { slowSpeedMode: seconds })) {
        tellMembers(subChannel, notice)
      }
    })
    order('signature-command', (body) => {
      const { subChannelId, command } = checkFields(Signature, body)
      const subChannel = state.subChannels[subChannelId]
      if (!subChannel) throw new Refusal(BAD_REQUEST, `No sub-channel ${subChannelId}`)
      // Stored before the notice goes out, so that a client which reads the room on hearing of it
      // finds the new command.
      subChannel.robotCmd = command
      tellMembers(subChannel, EnumBizType.SubCNSendCD)
    })
    order('mute', (body) => {
      // `uid` is split off because it serves as the key; the stored mute holds the rest. A second
      // mute of the same user replaces the first.
      const { uid, ...mute } = checkFields(Mute, body)
      state.mutes[uid] = { ...mute, timeType: 1 }
      chat.notify({ uid }, EnumBizType.UserMutedStatusModified, state.mutes[uid])
    })
    order('unmute', (body) => {
      const { uid } = checkFields(User, body)
      // Deleting a mute that isn't there does nothing, and the notice is sent all the same. It has
      // the same business type as a new mute, so the payload is what tells the two apart.
      delete state.mutes[uid]
      chat.notify({ uid }, EnumBizType.UserMutedStatusModified, notMuted)
    })
    order('add-member', (body) => {
      const { uid, firstChannelId } = checkFields(Membership, body)
      addMember(platform, firstChannelId, uid)
    })
    order('remove-member', (body) => {
      const { uid, firstChannelId } = checkFields(Membership, body)
      endMembership(platform, firstChannelId, uid, true)
    })

    order('fill-channel', (body) => {
      const { firstChannelId, count } = checkFields(Crowd, body)
      fillChannel(state, firstChannelId, count)
    })
    order('add-rooms', (body) => {
      const { firstChannelId, count } = checkFields(Crowd, body)
      // All new rooms go into the first group found for the channel. A count of 3 makes 第1间 to 第3间
      // and returns their ids in that order. Numbering starts at 1 with each order, so two orders
      // for one channel repeat names.
      const group = Object.values(state.groups).find((one) => one.firstChannelId === firstChannelId)
      if (!group) throw new Refusal(BAD_REQUEST, `No channel ${firstChannelId}`)
      return Array.from({ length: count }, (_, index) => {
        const room = { name: `第${index + 1}间`, notifiesAll: true }
        return addSubChannel(state, group, room).id
      })
    })
    order('delete-room', (body) => {
      const { subChannelId } = checkFields(Room, body)
      const room = state.subChannels[subChannelId]
      if (!room) throw new Refusal(BAD_REQUEST, `No sub-channel ${subChannelId}`)
      deleteRoom(platform, room)
    })

    order('expire-to-do', (body) => {
      const { todoId } = checkFields(KnownToDo, body)
      const toDo = state.toDos[todoId]
      if (!toDo) throw new Refusal(BAD_REQUEST, `No to-do ${todoId}`)
      // `endDueToDos` isn't told which to-do is meant, so the end has to be moved to now before
      // the call.
      toDo.endsAt = Date.now()
      endDueToDos(platform)
    })
    order('draw-lottery', (body) => {
      const { lotteryId } = checkFields(KnownLottery, body)
      const lottery = state.lotteries[lotteryId]
      if (!lottery) throw new Refusal(BAD_REQUEST, `No lottery ${lotteryId}`)
      drawLottery(platform, lottery)
    })

    order('configure', (body) => {
      // A shallow merge: keys that aren't named keep their values, but a named key is replaced
      // whole. Sending `{ a: { x: 3 } }` over `{ a: { x: 1, y: 2 } }` loses `y`.
      Object.assign(state.clientConfig, checkFields(Config, body))
    })
    order('offer-update', (body) => {
      platform.offeredUpdate = checkFields(Update, body)
    })
    order('presence', (body) => chat.presence.get(checkFields(User, body).uid))
    // Takes the unchecked body, so that it can serve as the handler of `account` and as the first
    // step of `sign-in`, where it keeps a session from being opened for a user without an account.
    const findAccount = (body: unknown) => {
      const { uid } = checkFields(User, body)
      const account = state.accounts[uid]
      if (!account) throw new Refusal(BAD_REQUEST, `No account ${uid}`)
      return account
    }
    order('account', findAccount)
    order('sign-in', (body) => openSession(state, findAccount(body).uid))
    order('running-client', (body) => {
      const { kind, uid } = checkFields(RunningClient, body)
      // Leaving out `uid` takes this kind of client off the map; giving one sets it, in place of
      // an earlier user of the same kind.
      if (uid === undefined) waiting.clients.delete(kind)
      else waiting.clients.set(kind, uid)
    })
    // This is the array that was taken from the platform at registration. `dots.ts` pushes to it
    // and trims it in place, which keeps this reference current.
    order('beacons', () => beacons)
    order('reports', () => state.reports)
    // The handlers above took `state`, `chat` and the others once, at registration, and go on
    // using those objects after a reset. They see its effect only as far as it changes them in
    // place.
    order('reset', () => platform.reset())
  },
}
