import {
  createEntityAdapter,
  createNextState,
  createSlice,
  type EntityState,
  type PayloadAction,
} from '@reduxjs/toolkit'
import { differenceBy, unionBy, uniqBy } from 'es-toolkit'
import { getUnixTimestamp } from '../../text/times'
import { advanceGuide, type GuideProgress, type NewChannelGuide } from '../new-channel-guide'

export type Id = number | string
type ById<Value> = Record<Id, Value>

/** The user in one first-level channel. */
export interface MyFirstChannelInfo {
  firstChannelID: Id
  uid?: Id
  hashUid?: string
  nickname?: string
  headUrl?: string
  inside?: number | boolean
  isOwner?: number
  /** Whether his own record there has been loaded. */
  ready?: boolean
  loading?: boolean
  /** Whether the channel's rooms have been loaded. */
  secondChannelReady?: boolean
  channelNickname?: string
  muteInfo?: unknown
  messageCount?: number
  atMessageCount?: number
  hasAtMessage?: boolean
  countForAtMe?: number
  countForAtAll?: number
  realUnreadMessage?: number
  notifyStatus?: number
  /** The newest application when the user last looked at them. */
  newUserApplyLatestClickMark?: number
}

interface BrowsedSubChannel {
  secondChannelID: Id
  /** Seconds since 1970. */
  expiredAt: number
}

export const firstChannelsOfUser = createEntityAdapter({
  selectId: ({ firstChannelID }: MyFirstChannelInfo) => Number(firstChannelID),
})
const browsed = createEntityAdapter({
  selectId: ({ secondChannelID }: BrowsedSubChannel) => Number(secondChannelID),
})

/** What the client remembers for one of its users. */
export interface UserData {
  uid: Id
  userFirstChannels: EntityState<MyFirstChannelInfo, number>
  /** Joined channels in the side bar's order. */
  firstChannelIDs: Id[]
  secondChannelBrowerHistory: EntityState<BrowsedSubChannel, number>
  staticConfig: Record<string, unknown>
  reactionEmotionList: unknown[]
  /** Latest post of each post sub-channel, or the mark set when the user opened it. */
  postSubChannelTimeStamp: ById<number>
  /** The sub-channel last visited, and the default one, by first-level channel. */
  lastestChannelBrowerHistory: ById<Id>
  defaultSubChannels: ById<Id>
  lastestBrowerFirstChannelId: Id
  lastestBrowerSecondChannelId: Id
  guideForNewChannel?: ById<NewChannelGuide>
}

export const newUser = (uid: Id): UserData => ({
  uid,
  userFirstChannels: firstChannelsOfUser.getInitialState(),
  firstChannelIDs: [],
  secondChannelBrowerHistory: browsed.getInitialState(),
  staticConfig: {},
  reactionEmotionList: [],
  postSubChannelTimeStamp: {},
  lastestChannelBrowerHistory: {},
  defaultSubChannels: {},
  lastestBrowerFirstChannelId: 0,
  lastestBrowerSecondChannelId: 0,
})

const users = createEntityAdapter({ selectId: ({ uid }: UserData) => String(uid) })

type MultiUser = ReturnType<typeof users.getInitialState>

/** A reducer of one user's record, which is made where it is missing and completed where it is old. */
function forUser<Payload extends object>(change: (user: UserData, payload: Payload) => void) {
  return (state: MultiUser, { payload }: PayloadAction<Payload & { uid: Id }>) => {
    const record = newUser(payload.uid)
    const held = state.entities[String(payload.uid)]
    if (held && Object.keys(record).every((field) => field in held)) {
      change(held, payload)
      return
    }
    // Entity adapters change only drafts in place, and a record put together here is none.
    const user = createNextState({ ...record, ...held }, (draft) => {
      change(draft, payload)
    })
    users.setOne(state, user)
  }
}

interface Visited {
  firstChannelID: Id
  secondChannelID: Id
}

/** The mark that hides the red dot until the server reports a later post. */
export const toReadMarks = (times: ById<number>, subChannelIds: Id[]): ById<number> =>
  Object.fromEntries(subChannelIds.map((id) => [id, times[id] ? times[id] + 1 : 0]))

/** One record for each user who has signed in on this client. */
export const multiUserSlice = createSlice({
  name: 'multiUser',
  initialState: users.getInitialState(),
  reducers: {
    updateManyForUserFirstChannels: forUser(
      (user, payload: { firstChannels: MyFirstChannelInfo[] | Record<Id, MyFirstChannelInfo> }) =>
        firstChannelsOfUser.upsertMany(user.userFirstChannels, payload.firstChannels),
    ),
    upsertOneForUserFirstChannel: forUser((user, payload: { firstChannel: MyFirstChannelInfo }) =>
      firstChannelsOfUser.upsertOne(user.userFirstChannels, payload.firstChannel),
    ),
    /** @offered */
    updateOneForUserFirstChannel: forUser(
      (user, { id, changes }: { id: Id; changes: Partial<MyFirstChannelInfo> }) =>
        firstChannelsOfUser.updateOne(user.userFirstChannels, { id: Number(id), changes }),
    ),
    /** Without an id a ban holds in every channel. */
    updateUserChannelInfo: forUser(
      (
        user,
        {
          firstChannelId,
          userChannelInfo,
        }: { firstChannelId?: Id; userChannelInfo: Partial<MyFirstChannelInfo> },
      ) => {
        const held = user.userFirstChannels
        const { muteInfo } = userChannelInfo
        if (firstChannelId) {
          firstChannelsOfUser.upsertOne(held, {
            ...userChannelInfo,
            firstChannelID: firstChannelId,
          })
        } else if (muteInfo) {
          firstChannelsOfUser.updateMany(
            held,
            held.ids.map((id) => ({ id, changes: { muteInfo } })),
          )
        }
      },
    ),

    /** @offered */
    setFirstChannelIDs: forUser((user, { ids }: { ids: Id[] }) => {
      user.firstChannelIDs = uniqBy(ids, Number)
    }),
    appendFirstChannelIDs: forUser((user, { ids }: { ids: Id[] }) => {
      user.firstChannelIDs = unionBy(user.firstChannelIDs, ids, Number)
    }),
    unshiftFirstChannelIDs: forUser((user, { ids }: { ids: Id[] }) => {
      user.firstChannelIDs = unionBy(ids, user.firstChannelIDs, Number)
    }),
    tryUnshiftOneIntoFirstChannelIDs: forUser(
      (user, { firstChannelId }: { firstChannelId: Id }) => {
        const isHeld = user.firstChannelIDs.some((id) => Number(id) === Number(firstChannelId))
        if (!isHeld) user.firstChannelIDs.unshift(firstChannelId)
      },
    ),
    removeFirstChannelIDs: forUser((user, { ids }: { ids: Id[] }) => {
      user.firstChannelIDs = differenceBy(user.firstChannelIDs, ids, Number)
    }),

    upsertSubChannelBrowerHistory: {
      prepare: (browsing: { uid: Id; historyList: BrowsedSubChannel[] }) => ({
        payload: { ...browsing, now: getUnixTimestamp() },
      }),
      reducer: forUser(
        (user, { historyList, now }: { historyList: BrowsedSubChannel[]; now: number }) => {
          const history = user.secondChannelBrowerHistory
          browsed.removeMany(
            history,
            history.ids.filter((id) => (history.entities[id]?.expiredAt ?? 0) < now),
          )
          browsed.upsertMany(history, historyList)
        },
      ),
    },
    updateLastestChannelBrowerHistory: forUser(
      (user, { firstChannelID, secondChannelID }: Visited) => {
        user.lastestChannelBrowerHistory[firstChannelID] = secondChannelID
      },
    ),
    recordLastestChannelBrowerHistoryForJoinedChannel: forUser(
      (user, { firstChannelID, secondChannelID }: Visited) => {
        user.lastestBrowerFirstChannelId = firstChannelID
        user.lastestBrowerSecondChannelId = secondChannelID
      },
    ),
    updateDefaultSubChannelCaches: forUser((user, { firstChannelID, secondChannelID }: Visited) => {
      user.defaultSubChannels[firstChannelID] = secondChannelID
    }),
    removeOneFromDefaultSubChannels: forUser((user, { firstChannelID }: { firstChannelID: Id }) => {
      delete user.defaultSubChannels[firstChannelID]
    }),

    updatePostSubChannelTimeStamp: forUser((user, { data }: { data: ById<number> }) => {
      user.postSubChannelTimeStamp = data
    }),
    clearPostSubChannelTimeStamp: forUser((user, { subChannelIds }: { subChannelIds: Id[] }) => {
      const times = user.postSubChannelTimeStamp
      Object.assign(times, toReadMarks(times, subChannelIds))
    }),
    /** @offered */
    addPostSubChannelTimeStamp: forUser(
      (user, { sid, timestamp }: { sid: Id; timestamp: number }) => {
        user.postSubChannelTimeStamp[sid] = timestamp
      },
    ),

    updateChannelStaticConfig: forUser((user, { config }: { config: UserData['staticConfig'] }) => {
      user.staticConfig = config
    }),
    updateReactionEmotion: forUser((user, { emotionList }: { emotionList?: unknown[] }) => {
      user.reactionEmotionList = emotionList ?? []
    }),
    updateGuideForNewChannel: forUser((user, progress: GuideProgress) => {
      const { [progress.firstChannelId]: held, ...others } = user.guideForNewChannel ?? {}
      const guide = advanceGuide(held, progress)
      if (guide) user.guideForNewChannel = { ...others, [progress.firstChannelId]: guide }
      else if (held) user.guideForNewChannel = others
    }),
  },
})
