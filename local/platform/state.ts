import type { LotteryStatus } from '#common/lotteries'
import type { ImPath } from './im/paths'

/**
 * Raise this when records change in a way that older state files don't fit, or when new seeds are to
 * reach everybody.
 */
export const STATE_VERSION = 18

/** Everything that the platform remembers. A table that a state file lacks is empty. */
export interface State {
  accounts: Record<number, Account>
  /** How accounts sign in, by user. */
  credentials: Record<number, Credentials>
  /** Signed-in devices by the hash of their long token. */
  sessions: Record<string, Session>
  /** Who may not write anywhere, by user. */
  mutes: Record<number, Mute>
  /** What stands for a signed-in device in its calls, by the hash of the short token. */
  shortTokens: Record<string, ShortToken>
  firstChannels: Record<number, FirstChannel>
  groups: Record<number, Group>
  subChannels: Record<number, SubChannel>
  /** The highest id so far: clients still know something of channels that were dissolved. */
  lastFirstChannelId: number
  /** The highest id so far: the chat still has the messages of rooms that were deleted. */
  lastSubChannelId: number
  /** By first-level channel, then by user. */
  members: Record<number, Record<number, Member>>
  /** The members whom the platform itself plays, by user. They have accounts, but can't sign in. */
  robots: Record<number, Robot>
  identityGroups: Record<number, IdentityGroup>
  /** How first-level channels present themselves to those who look for one, by channel. */
  introductions: Record<number, Introduction>
  topics: Topic[]
  /** Those that are streaming, beside the ones of first-level channels. */
  listedLiveRooms: ListedLiveRoom[]
  /** What the servers configure for every client, where that isn't as usual. */
  clientConfig: Record<string, unknown>
  /** Whether a member wants to be told of every message, by user, then by sub-channel. */
  noticeSwitches: Record<number, Record<number, boolean>>
  /** What a member doesn't want to be told of in a whole first-level channel, by user and channel. */
  quietChannels: Record<number, Record<number, { isQuiet?: boolean; ignoresGroups?: boolean }>>
  /** What clients were last told of these switches, by user, then by first-level channel. */
  toldSwitches: Record<number, Record<number, { text: string; changedAt: number }>>
  /** Sequence of the last message that a user has read, by user, then by sub-channel. */
  readMarks: Record<number, Record<number, number>>
  /** By sub-channel. */
  pins: Record<number, Pins>
  toDos: Record<number, ToDo>
  /** That a user has collected, the newest first, and that a first-level channel offers its members. */
  collectedStickers: Record<number, Sticker[]>
  channelStickers: Record<number, Sticker[]>
  /** Messages that somebody found against the rules, in the order of the reports. */
  reports: MessageReport[]
  /** By sub-channel, then by the message's sequence, the oldest first. */
  reactions: Record<number, Record<number, Reaction[]>>
  lotteries: Record<number, Lottery>
  /** The latest sign-in of each user's IM client, with the session of its device, by path and user. */
  chatSignIns: Record<ImPath, Record<number, { id: string; session: string }>>
}

/** Messages above a room by their sequences: one that shows, and those before it, newest first. */
export interface Pins {
  current?: number
  earlier: number[]
}

/** A message that members of its room are asked to confirm. */
export interface ToDo {
  id: number
  subChannelId: number
  /** Of the message. */
  sequence: number
  endsAt: number
  seenBy: number[]
  /** Who has confirmed it, in that order. */
  done: { uid: number; time: number }[]
  /** By a manager, or at its deadline. */
  end?: { by?: number; time: number }
}

export interface Sticker {
  id: number
  /** Id in the picture store. */
  picture: string
  width: number
  height: number
}

export interface Account {
  uid: number
  /** The id by which users know each other in chats and member lists. */
  hashUid: string
  nickname: string
  /** Id in the picture store, as every picture of these records. */
  avatar: string
}

export interface Credentials {
  /** Salt and hash of what clients send. Accounts without one sign in by SMS code. */
  password?: string
  /** Calling code and number, joined by a blank. */
  phone?: string
  ban?: { reason: string; operate_time: string; expire_time: string }
  /** Somebody else may know the password. */
  isAtRisk?: boolean
}

/** As clients show it. */
export interface Mute {
  muteReason: string
  muteTime: string
  /** Above 0 while it lasts. */
  timeType: number
}

export interface Session {
  uid: number
  longTokenId: number
}

export interface ShortToken {
  /** Hash of the session's long token. */
  session: string
  /** Hash of the JWT that was handed out with it. */
  jwtToken: string
  /** Seconds since 1970, as clients read it. */
  expiresAt: number
}

export interface FirstChannel {
  id: number
  name: string
  type: number
  imPath: ImPath
  ownerUid: number
  avatar: string
  banner: string
  defaultSubChannelId: number
  /** In display order. */
  groupIds: number[]
  /** How it takes new members; at once without it. */
  access?: Access
  /** Who alone may join it at once: fans of its live room, whom the platform knows. */
  fans?: { uids: number[]; refusal: number }
  /** What fans of its live room are, by user. */
  fanBadges?: Record<number, { level: number; isDiamond?: boolean }>
  /** Who may neither join nor come back, the newest first. */
  blacklist?: Exclusion[]
  /** Words that nobody may write there. */
  keywords?: string[]
  hidesOnlineCount?: boolean
  /** An example of how members should call themselves, in parts that hyphens join. */
  nicknameRule?: string
  /** When it will be gone. */
  dissolvedAt?: number
  /** In the order of their arrival. */
  applications?: Application[]
  /** When bans end that don't hold for good, by user. */
  banEnds?: Record<number, number>
  /** The live room that it belongs to. */
  liveRoom?: LiveRoom
  heat?: { value: number; description: string; tasks: HeatTask[] }
}

/** What gives a channel heat for some days, once there is enough of it. */
export interface HeatTask {
  group: string
  name: string
  current: number
  total: number
  reward: number
  days: number
}

/** After a review, or for the right answer. */
export type Access = { type: 2 } | { type: 3; question: string; answer: string }

export interface Exclusion {
  uid: number
  /** What he was called in the channel, which his membership doesn't tell any more. */
  nickname: string
  by: number
  /** See `BlacklistOperationSource`. */
  source: number
  time: number
}

export interface Application {
  id: number
  uid: number
  message: string
  createdAt: number
  /** Waits for one without it. */
  decision?: { isPassed: boolean; by: number }
}

export interface LiveRoom {
  id: number
  name: string
  streamer: string
  isLive: boolean
}

export interface Group {
  id: number
  firstChannelId: number
  name: string
  type: number
  /** In display order. */
  subChannelIds: number[]
}

export interface SubChannel {
  id: number
  firstChannelId: number
  name: string
  type: number
  intro?: string
  /** Digits that everybody is asked for at the door. */
  password?: string
  /** Seconds that a member waits between two messages; none without slow mode. */
  slowSpeedMode?: number
  /** What its robot wants to hear from who comes in. */
  robotCmd?: Record<string, unknown>
  /** Whether members are told of every message, as long as they don't choose otherwise. */
  notifiesAll?: boolean
  /** Visitors may not look on. */
  isForMembers?: boolean
  /** See `SubChannelBizType`. */
  bizType?: number
  /** The live room that it stands for. */
  liveRoomId?: number
  /** The live rooms that it lists: these, or those of a category. */
  listed?: { liveRoomIds: number[] } | { categoryId: number }
  /** The last day on which its live room plays above all rooms, as YYYY-MM-DD. */
  topUntil?: string
  /** What it gathers posts of. */
  sources?: PostSources
  /** What a voice room is to say to who comes in, as soon as it has been reviewed. */
  greeting?: { text: string; pictureIds: string[]; isOn: boolean }
  /** Who sits there without a connection since the first day. */
  seatedUids?: number[]
  /** Any number without it. */
  maxPeopleNum?: number
  /** How people speak in a voice room: freely without it, see `JoinMode`. */
  voiceMode?: number
  /** Leads the voice room, without managing anything else. */
  teamOwnerUid?: number
  /** Nobody may speak, or these may not. */
  isMuted?: boolean
  mutedUids?: number[]
  /** Who is there without a microphone, and who of them would like to have one, the first one first. */
  listenerUids?: number[]
  applicantUids?: number[]
  /** What its members may do there beside writing, by the names that clients know. */
  activities?: string[]
  /** What clients show beside its name: to-dos, gifts, lotteries, streams. */
  extras?: Record<string, unknown>
}

export interface PostSources {
  topicIds: number[]
  publisherUids: number[]
  /** A post must be of one of the topics and by one of the publishers. */
  needsBoth: boolean
}

export interface Member {
  uid: number
  /** Nickname in this first-level channel, empty without one. */
  nickname: string
  /** Milliseconds since 1970, as every time in these records. */
  joinedAt: number
}

export interface Robot {
  id: number
  description: string
  /** The rooms that he is in. */
  subChannelIds: number[]
  commands: RobotCommand[]
}

export interface RobotCommand {
  id: number
  /** What he does. Robots that do the same share it. */
  key: string
  name: string
  description: string
  /** Of the main site, for a command that opens it. All others are written to the robot. */
  page?: { path: string; isInBrowser?: boolean; isOfStranger?: boolean }
}

/** A named and coloured set of members. */
export interface IdentityGroup {
  id: number
  firstChannelId: number
  /** The one whose administrators these are; only groups of that type have it. */
  subChannelId?: number
  type: number
  createType: number
  /** Among the custom groups, once somebody has arranged them. Newer groups follow. */
  rank?: number
  name: string
  color: string
  /** Shown in chats beside the names of members; the group's name while empty. */
  tagName: string
  showsTag: boolean
  /** Whether only those who manage the channel may mention the group. */
  isMentionedByManagersOnly: boolean
  /** Those chosen by hand. */
  memberUids: number[]
  /** Fans with any of these belong to a group that isn't filled by hand. */
  fansAttributes: { fansAttributeType: number; value: number }[]
  viewedSubChannelIds: number[]
  voicedSubChannelIds: number[]
}

export interface MessageReport {
  /** Who reported it. */
  uid: number
  subChannelId: number
  sequence: number
  /** One of the reasons that clients offer. */
  reasonType: number
  reason: string
}

/** A kind of reaction to a message, with who gave it when. */
export interface Reaction {
  id: number
  people: { uid: number; time: number }[]
}

export interface Lottery {
  id: number
  subChannelId: number
  /** Who started it. */
  uid: number
  description: string
  /** When it is drawn. */
  time: number
  createdAt: number
  reviewedAt?: number
  status: LotteryStatus
  /** Winners are asked for them. */
  wantsAddresses?: boolean
  prizes: LotteryPrize[]
  joinedUids: number[]
  /** Of the message that announces it, as soon as that has arrived. */
  sequence?: number
}

export interface LotteryPrize {
  name: string
  count: number
  /** "1" for things, "2" for what has no weight. */
  prizeType: string
  /** Activation codes, which winners get at once. */
  codes?: string[]
  /** Once it is drawn. */
  winners: { uid: number; code?: string | undefined }[]
}

/** A live room as lists show it. */
export interface ListedLiveRoom {
  id: number
  title: string
  category: string
  streamer: string
  popularity: number
  /** By whom its streamer is certified. */
  certification?: { type: 1 | 2; text: string }
}

export interface Introduction {
  message: string
  tags: string[]
  categoryId: number
  /** Members beside those whose accounts the platform knows. */
  audience: number
}

export interface Topic {
  id: number
  name: string
}
