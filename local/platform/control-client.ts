import { type Announcement, IM_PATH, type SignOfLife } from '#common/im/protocol'
import type { SignInData } from '#common/ipc/sign-in'
import type { Audience } from './im/chat'
import type { ClientKind } from './signin/waiting-sign-ins'
import type { Account, MessageReport } from './state'
import { encodeNotice, type Notice, type NoticeName } from './voice/notices'

/** One report, whose only action stands first in `m`. */
interface Beacon {
  m: { ac: string; ext: Record<string, unknown> }[]
  v: string
}

/** A text, or the record of a custom message, with what travels beside it. */
interface Post {
  /** In whose name. He hears of it like everybody else. */
  uid: number
  text?: string
  data?: { bizType: number; data: object }
  /** In their place: as a changed client would write it, if the platform took it from him. */
  element?: { elemType: number; [field: string]: unknown }
  customData?: object
  /** The hash ids of those whom the text mentions. */
  atUserList?: string[]
  /** Milliseconds since 1970; now without it. */
  time?: number
}

/**
 * Orders for a running platform, for tests: `await control(main).delay('/api/v1/timestamp', 500)`.
 * A path stands for all paths that begin with it, on every host, and counts for the next call
 * unless `times` says more. A method of the voice service counts as a path too:
 * it does its work at once, and only its answer waits; with a status it gets none.
 */
export function control(main: string) {
  async function order<Answer = void>(name: string, body: object = {}): Promise<Answer> {
    const response = await fetch(`${main}/local/control/${name}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
    })
    const { error, msg, data } = (await response.json()) as {
      error: number
      msg: string
      data: Answer
    }
    if (error !== 0) throw new Error(`The platform refused "${name}": ${msg}`)
    return data
  }

  const announce = (to: Audience, announcement: Announcement) =>
    order('announce', { to, announcement })

  return {
    delay: (path: string, milliseconds: number, times = 1) =>
      order('delay', { path, milliseconds, times }),
    /** The next call waits for its answer until the test calls what this gives. */
    async hold(path: string): Promise<() => Promise<void>> {
      await order('hold', { path })
      return () => order('release', { path })
    },
    failWithStatus: (path: string, status: number, times = 1) =>
      order('status', { path, status, times }),
    failWithError: (path: string, error: number, msg: string, times = 1) =>
      order('error', { path, error, msg, times }),
    /** The call does its work, but the connection breaks in the middle of the answer. */
    cutAnswer: (path: string, times = 1) => order('cut', { path, times }),
    /** The next message that anybody sends is refused with this code and text. */
    refuseSend: (code: number, text: string, times = 1) =>
      order('error', { path: `${IM_PATH}/send`, error: code, msg: text, times }),
    /** Raises a system notice. */
    notify: (to: Audience, bizType: number, data: unknown = {}) =>
      announce(to, { type: 'notice', bizType, data }),
    /** Tells of a change of topics or members, which itself doesn't take place. */
    announce,
    postMessages: (subChannelId: number, posts: Post[]) =>
      order('post-messages', { subChannelId, posts }),
    /** Takes a message back in this user's name. He hears of it too. */
    revokeMessage: (messageId: string, uid: number) => order('revoke-message', { messageId, uid }),
    /** Gives a message another text, as the server's own checks may. */
    editMessage: (messageId: string, text: string) => order('edit-message', { messageId, text }),
    /** Breaks the connections of one user's engines, or of all; none comes back before the time. */
    disconnect: (uid?: number, seconds = 0) => order('disconnect', { uid, seconds }),
    /**
     * Breaks the lines to one of the voice service's agents, and takes none before the time: 1 to 3
     * in the schedule's order, or 0 for the default one.
     */
    stopAgent: (place: number, seconds: number) => order('stop-agent', { place, seconds }),
    /** As the voice service tells somebody who is in one of its rooms. */
    tellVoice: <Name extends NoticeName>(uid: number, name: Name, notice: Notice<Name>) =>
      order('tell-voice', {
        uid,
        name,
        notice: Buffer.from(encodeNotice(name, notice)).toString('base64'),
      }),
    /** Members wait so many seconds between two messages; 0 ends it. */
    setSlowMode: (subChannelId: number, seconds: number) =>
      order('slow-mode', { subChannelId, seconds }),
    /** What the room's robot wants to hear first; `needSigCmd` 2 lets the input bar begin it. */
    setSignatureCommand: (subChannelId: number, command: object) =>
      order('signature-command', { subChannelId, command }),
    /** The account may write nowhere until `unmute`. */
    mute: (uid: number, muteReason = '多次刷屏', muteTime = '24小时') =>
      order('mute', { uid, muteReason, muteTime }),
    unmute: (uid: number) => order('unmute', { uid }),
    /** Rooms whose members hear of every message. Clients that run aren't told. Gives their ids. */
    addRooms: (firstChannelId: number, count: number) =>
      order<number[]>('add-rooms', { firstChannelId, count }),
    deleteRoom: (subChannelId: number) => order('delete-room', { subChannelId }),
    /** As if its deadline had come. */
    expireToDo: (todoId: number) => order('expire-to-do', { todoId }),
    /** As if its time had come. */
    drawLottery: (lotteryId: number) => order('draw-lottery', { lotteryId }),
    /** As if an application of his had been accepted. */
    addMember: (firstChannelId: number, uid: number) =>
      order('add-member', { firstChannelId, uid }),
    /** As its managers would. */
    removeMember: (firstChannelId: number, uid: number) =>
      order('remove-member', { firstChannelId, uid }),
    /** Lets people join until the channel has so many members. */
    fillChannel: (firstChannelId: number, count: number) =>
      order('fill-channel', { firstChannelId, count }),
    /** Changes what the servers configure for every client that starts from now on. */
    configure: (config: { selfCreateSwitch?: 0 | 1 }) => order('configure', config),
    /** Clients that look from now on find this version; a damaged one isn't what the feed says. */
    offerUpdate: (version: string, { isDamaged = false } = {}) =>
      order('offer-update', { version, isDamaged }),
    /** What the user's IM engine last said of him; nothing while it isn't connected. */
    presence: (uid: number) => order<SignOfLife | null>('presence', { uid }),
    account: (uid: number) => order<Account>('account', { uid }),
    /** Signs a device of this account in, as the passport would. */
    signIn: (uid: number) => order<SignInData>('sign-in', { uid }),
    /** Lets a client of this account run on the computer, or none. */
    runClient: (kind: ClientKind, uid?: number) => order('running-client', { kind, uid }),
    /** What clients reported of their users' actions, the oldest first. */
    beacons: () => order<Beacon[]>('beacons'),
    /** The messages that people reported, the oldest first. */
    reports: () => order<MessageReport[]>('reports'),
    /** Everything as on the first start: accounts, channels, messages, orders. */
    reset: () => order('reset'),
  }
}
