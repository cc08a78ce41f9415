/*
 * Remembers, for each user of this client, the joined channels, visited sub-channels, read marks
 * and settings. Every reducer is built by forUser, which takes the uid from the payload, makes or
 * completes that user's record and then passes it to the actual change. Reading goes the other
 * way: selectMyUserData finds the record of the signed-in user, and the other selectors and hooks
 * start from it. They fall back to shared empty values while there is no record.
 */
import {
  createEntityAdapter,
  createSlice,
  type EntityState,
  type PayloadAction,
} from '@reduxjs/toolkit'
import { difference, union, uniq } from 'es-toolkit'
import { shallowEqual } from 'react-redux'
import { useAppSelector } from '../app-hooks'
import type { RootState } from '../create-store'
import { advanceGuide, type GuideProgress, type NewChannelGuide } from './new-channel-guide'

/**
 * Ids arrive as numbers or as strings. The entity adapters below bring them to one form, while
 * plain id lists keep them as they come.
 */
type Id = number | string
type ById<Value> = Record<Id, Value>

/** The user in one first-level channel. */
export interface MyFirstChannelInfo {
  firstChannelID: Id
  inside?: number | boolean
  muteInfo?: unknown
  messageCount?: number
  atMessageCount?: number
  hasAtMessage?: boolean
  countForAtMe?: number
  countForAtAll?: number
  realUnreadMessage?: number
  notifyStatus?: number
  [field: string]: unknown
}

interface BrowsedSubChannel {
  secondChannelID: Id
  /** Seconds since 1970. */
  expiredAt: number
}

/**
 * Keyed by number, so that '12' and 12 lead to the same record. Whoever addresses a record by id
 * has to convert it first, as updateOneForUserFirstChannel and selectByIdForMyFirstChannel do.
 */
const firstChannels = createEntityAdapter({
  selectId: ({ firstChannelID }: MyFirstChannelInfo) => Number(firstChannelID),
})
const browsed = createEntityAdapter({
  selectId: ({ secondChannelID }: BrowsedSubChannel) => Number(secondChannelID),
})

/** What the client remembers for one of its users. */
interface UserData {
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
  /**
   * The last visited joined channel and its sub-channel, a single pair for the user. Both are 0
   * until a visit is recorded.
   */
  lastestBrowerFirstChannelId: Id
  lastestBrowerSecondChannelId: Id
  /**
   * Optional and left out of newUser, so forUser doesn't add it to a record. Its reducer creates
   * the map when it is first needed.
   */
  guideForNewChannel?: ById<NewChannelGuide>
}

/**
 * Serves twice: as the record of a new user and as the source of defaults for records saved before
 * a field existed. A new required field of UserData belongs here too, or older records would lack
 * it.
 */
const newUser = (uid: Id): UserData => ({
  uid,
  userFirstChannels: firstChannels.getInitialState(),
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
  // The uid in the payload decides whose record changes, whoever is signed in at that moment.
  return (state: MultiUser, { payload }: PayloadAction<Payload & { uid: Id }>) => {
    const id = String(payload.uid)
    const held = state.entities[id]
    if (!held) users.addOne(state, newUser(payload.uid))
    else
      for (const [field, value] of Object.entries(newUser(payload.uid))) {
        // Fills in just what is undefined. A record saved without defaultSubChannels gets an empty
        // object there, while an existing 0, null or empty list stays.
        if (held[field as keyof UserData] === undefined) Object.assign(held, { [field]: value })
      }
    // Read from the state again, because held is undefined if the record was added a moment ago.
    // The result of change isn't returned: the adapter functions give back the nested table, and
    // Immer would take a returned value for the new state of the whole slice.
    change(state.entities[id] as UserData, payload)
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
        firstChannels.upsertMany(user.userFirstChannels, payload.firstChannels),
    ),
    upsertOneForUserFirstChannel: forUser((user, payload: { firstChannel: MyFirstChannelInfo }) =>
      firstChannels.upsertOne(user.userFirstChannels, payload.firstChannel),
    ),
    updateOneForUserFirstChannel: forUser(
      (user, { id, changes }: { id: Id; changes: Partial<MyFirstChannelInfo> }) =>
        firstChannels.updateOne(user.userFirstChannels, { id: Number(id), changes }),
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
        // An id of 0 or an empty string counts as missing and leads to the other branch.
        if (firstChannelId) {
          // The id is spread last and so wins over a firstChannelID inside userChannelInfo. A
          // channel that isn't held yet is added.
          firstChannels.upsertOne(held, { ...userChannelInfo, firstChannelID: firstChannelId })
        } else if (muteInfo) {
          // Reaches the channels held at this moment and changes nothing but muteInfo; other
          // fields of userChannelInfo are ignored here. A channel added later doesn't get the ban
          // from this action.
          firstChannels.updateMany(
            held,
            held.ids.map((id) => ({ id, changes: { muteInfo } })),
          )
        }
      },
    ),

    setFirstChannelIDs: forUser((user, { ids }: { ids: Id[] }) => {
      // Duplicates are dropped and the first occurrence keeps its place. Values are compared as
      // they are, so 5 and '5' count as different ids.
      user.firstChannelIDs = uniq(ids)
    }),
    appendFirstChannelIDs: forUser((user, { ids }: { ids: Id[] }) => {
      // Known ids keep their place and new ones go to the end: [1, 2] with [2, 3] becomes [1, 2,
      // 3].
      user.firstChannelIDs = union(user.firstChannelIDs, ids)
    }),
    unshiftFirstChannelIDs: forUser((user, { ids }: { ids: Id[] }) => {
      // The given ids lead, even those already in the list: [1, 2] with [2, 3] becomes [2, 3, 1].
      user.firstChannelIDs = union(ids, user.firstChannelIDs)
    }),
    tryUnshiftOneIntoFirstChannelIDs: forUser(
      (user, { firstChannelId }: { firstChannelId: Id }) => {
        // Unlike unshiftFirstChannelIDs, this leaves a known channel where it is, so the side
        // bar's order doesn't jump.
        if (!user.firstChannelIDs.includes(firstChannelId)) {
          user.firstChannelIDs.unshift(firstChannelId)
        }
      },
    ),
    removeFirstChannelIDs: forUser((user, { ids }: { ids: Id[] }) => {
      user.firstChannelIDs = difference(user.firstChannelIDs, ids)
    }),

    upsertSubChannelBrowerHistory: forUser(
      (user, { historyList }: { historyList: BrowsedSubChannel[] }) => {
        // In seconds, to match expiredAt.
        const now = Math.floor(Date.now() / 1000)
        const history = user.secondChannelBrowerHistory
        // Old entries go before new ones come in, which keeps the persisted history from growing
        // without end. With now at 1000, an entry that expires at 999 is removed and one at 1000
        // stays. Entries of historyList aren't checked until the next call.
        browsed.removeMany(
          history,
          history.ids.filter((id) => (history.entities[id]?.expiredAt ?? 0) < now),
        )
        browsed.upsertMany(history, historyList)
      },
    ),
    updateLastestChannelBrowerHistory: forUser(
      (user, { firstChannelID, secondChannelID }: Visited) => {
        // One entry for each first-level channel, so that returning to a channel can lead to the
        // sub-channel seen there last.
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
      // Replaces the whole map, including marks set by clearPostSubChannelTimeStamp.
      user.postSubChannelTimeStamp = data
    }),
    clearPostSubChannelTimeStamp: forUser((user, { subChannelIds }: { subChannelIds: Id[] }) => {
      const times = user.postSubChannelTimeStamp
      // Touches the listed sub-channels and leaves the others alone. With times {7: 100} and the
      // ids 7 and 9, the marks are 101 for 7 and 0 for 9, which had no time.
      Object.assign(times, toReadMarks(times, subChannelIds))
    }),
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
      const { firstChannelId } = progress
      const guides = user.guideForNewChannel ?? {}
      // Gets undefined for a channel without a guide. An empty result means that there is nothing
      // left to remember, so the entry is deleted.
      const guide = advanceGuide(guides[firstChannelId], progress)
      if (guide) guides[firstChannelId] = guide
      else delete guides[firstChannelId]
      // Needed for the first guide, when guides is a fresh object that isn't part of the state
      // yet.
      user.guideForNewChannel = guides
    }),
  },
})

/**
 * Undefined until some action has created a record for this uid, so each reader needs a fallback.
 */
export const selectMyUserData = (state: RootState): UserData | undefined =>
  state.multiUser.entities[String(state.user.myUserInfo.uid)]
/** @public */
export const useMyUserData = () => useAppSelector(selectMyUserData)

/**
 * One shared empty array. A literal in a selector would be a new reference at each run and look
 * like a change.
 */
const none: never[] = []
/**
 * Shared for the same reason: the memoized selectors below keep their result as long as their
 * input is the same object.
 */
const noFirstChannels = firstChannels.getInitialState()
const ofMyFirstChannels = firstChannels.getSelectors(
  (state: RootState) => selectMyUserData(state)?.userFirstChannels ?? noFirstChannels,
)

/** @public */
export const selectAllForMyFirstChannel = ofMyFirstChannels.selectAll
export const selectByIdForMyFirstChannel = (state: RootState, id: Id) =>
  ofMyFirstChannels.selectById(state, Number(id))
/** @public */
export const useMyFirstChannelInfoByID = (id: Id) =>
  useAppSelector((state) => selectByIdForMyFirstChannel(state, id))

/** @public */
export const selectMyLastestVisibleChannel = (state: RootState, firstChannelId: Id) =>
  selectMyUserData(state)?.lastestChannelBrowerHistory?.[firstChannelId]
/** @public */
export const selectMyDefaultSubChannel = (state: RootState, firstChannelId: Id) =>
  selectMyUserData(state)?.defaultSubChannels?.[firstChannelId]

/** @public */
export const useMyReactionEmotionList = () =>
  useAppSelector((state) => selectMyUserData(state)?.reactionEmotionList ?? none, shallowEqual)

/**
 * The hook below compares by reference, so it relies on getting this same object each time there
 * is no record.
 */
const noTimes: ById<number> = {}
/** @public */
export const usePostSubChannelTimeStamp = () =>
  useAppSelector((state) => selectMyUserData(state)?.postSubChannelTimeStamp ?? noTimes)

/** In the side bar's order. */
export const selectJoinedFirstChannelIds = (state: RootState) =>
  uniq(selectMyUserData(state)?.firstChannelIDs ?? none)
/** @public */
export const useJoinedFirstChannelIds = () =>
  useAppSelector(selectJoinedFirstChannelIds, shallowEqual)
/** @public */
export const useOtherJoinedFirstChannelId = (fid: Id) =>
  useAppSelector((state) =>
    selectJoinedFirstChannelIds(state).find((id) => Number(id) !== Number(fid)),
  )

const noConfig = {}

/** @public */
export function useMyChannelStaticConfig(): UserData['staticConfig']
export function useMyChannelStaticConfig<Value>(key: string, fallback: Value): Value
/**
 * Without a key the whole config is returned. With one, the fallback replaces a missing or null
 * value, while a stored false or 0 is kept.
 */
export function useMyChannelStaticConfig(key?: string, fallback?: unknown) {
  return useAppSelector((state) => {
    const config = selectMyUserData(state)?.staticConfig ?? noConfig
    return key === undefined ? config : ((config as Record<string, unknown>)[key] ?? fallback)
  })
}

/**
 * By id: true for the sub-channels that the user opened lately.
 * @public
 */
export function useRecentBrowsedSubChannels(): Record<number, true> {
  // The selector builds a new object at each run, hence shallowEqual. It runs on store changes and
  // renders, so an entry that merely expires stays visible until the next of these.
  return useAppSelector((state) => {
    const now = Date.now() / 1000
    const history = Object.values(
      selectMyUserData(state)?.secondChannelBrowerHistory?.entities ?? {},
    )
    // Needed although the reducer removes old entries, since that happens just when new history is
    // stored.
    const recent = history.filter(({ expiredAt }) => expiredAt > now)
    return Object.fromEntries(recent.map(({ secondChannelID }) => [secondChannelID, true]))
  }, shallowEqual)
}
