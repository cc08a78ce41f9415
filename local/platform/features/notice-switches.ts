import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id, Switch } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { groupsOfMember } from '../identity-groups'
import { findSubChannel, rightsIn, viewableIn } from '../rights'
import type { State, SubChannel } from '../state'

const Since = v.object({ opTime: Id })
const Channel = v.object({ firstChannelId: Id })
const ChannelChange = v.object({
  ...Channel.entries,
  notifyType: v.picklist(['1', '3']),
  notifyStatus: Switch,
})
const Change = v.object({
  ...Channel.entries,
  notifyStatus: Switch,
  secondChannelIdsStr: v.pipe(
    v.string(),
    v.transform((ids) => ids.split(',').map(Number)),
  ),
})

/** Which messages users want to be told of, in the channels that they have joined. */
export const noticeSwitches: Feature = {
  pc(host, { chat, state }) {
    host.get('/japi/channel/pc/notify/fetchAllConfig', (request) => {
      const uid = signedInCaller(state, request)
      const { opTime } = checkFields(Since, request.query)
      const told = followSwitches(state, uid)
      const news = Object.entries(told).filter(([, { changedAt }]) => changedAt > opTime)
      return success({
        opTime: latestChange(told),
        ...(news.length > 0 && {
          channelInfos: Object.fromEntries(news.map(([id, { text }]) => [id, JSON.parse(text)])),
        }),
      })
    })

    host.get('/japi/channel/pc/notify/fetchFirstConfig', (request) => {
      const uid = signedInCaller(state, request)
      const { firstChannelId } = checkFields(Channel, request.query)
      const told = followSwitches(state, uid)
      const text = told[firstChannelId]?.text
      const channelInfos = text ? { [firstChannelId]: JSON.parse(text) } : {}
      return success({ opTime: latestChange(told), channelInfos })
    })

    host.post('/japi/channel/pc/second/notify/set', (request) => {
      const uid = signedInCaller(state, request)
      const fields = checkFields(Change, request.body)
      const { firstChannelId, notifyStatus, secondChannelIdsStr: ids } = fields
      // Rooms of channels that he hasn't joined may be linked into the group that he switches.
      const rooms = ids
        .map((id) => findSubChannel(state, id))
        .filter((room) => {
          const { isMember, mayView } = rightsIn(state, uid, room)
          return isMember && mayView
        })
      if (rooms.length === 0) throw new Refusal(BAD_REQUEST, '加入频道后可以设置消息通知')
      const switches = Object.fromEntries(rooms.map(({ id }) => [id, notifyStatus]))
      state.noticeSwitches[uid] = { ...state.noticeSwitches[uid], ...switches }
      for (const id of new Set([firstChannelId, ...rooms.map((room) => room.firstChannelId)])) {
        chat.notify({ uid }, EnumBizType.NotifyStatusChange, { firstChannelId: id })
      }
      return success()
    })

    host.post('/japi/channel/pc/notify/firstSet', (request) => {
      const uid = signedInCaller(state, request)
      const { firstChannelId, notifyType, notifyStatus } = checkFields(ChannelChange, request.body)
      if (!state.members[firstChannelId]?.[uid]) {
        throw new Refusal(BAD_REQUEST, '加入频道后可以设置消息通知')
      }
      const change =
        notifyType === '1' ? { isQuiet: !notifyStatus } : { ignoresGroups: !notifyStatus }
      const earlier = state.quietChannels[uid]
      state.quietChannels[uid] = {
        ...earlier,
        [firstChannelId]: { ...earlier?.[firstChannelId], ...change },
      }
      chat.notify({ uid }, EnumBizType.NotifyStatusChange, { firstChannelId })
      return success()
    })
  },
}

/** Clients go by the switches of the rooms alone. */
export function isNoted(
  { noticeSwitches, quietChannels }: State,
  uid: number,
  { id, firstChannelId, notifiesAll = false }: SubChannel,
): boolean {
  if (quietChannels[uid]?.[firstChannelId]?.isQuiet) return false
  return noticeSwitches[uid]?.[id] ?? notifiesAll
}

type Told = State['toldSwitches'][number]

const latestChange = (told: Told) =>
  Math.max(0, ...Object.values(told).map(({ changedAt }) => changedAt))

/**
 * Notes which channels' records differ from those of the last time. Rights, groups and rooms change
 * them too, so that no route has to say so.
 */
function followSwitches(state: State, uid: number): Told {
  const earlier = state.toldSwitches[uid] ?? {}
  const now = Math.max(Date.now(), latestChange(earlier) + 1)
  const told: Told = {}
  for (const [id, members] of Object.entries(state.members)) {
    if (!members[uid]) continue
    const text = JSON.stringify(describeSwitches(state, uid, Number(id)))
    const before = earlier[Number(id)]
    told[Number(id)] = before?.text === text ? before : { text, changedAt: now }
  }
  state.toldSwitches[uid] = told
  return told
}

function describeSwitches(state: State, uid: number, firstChannelId: number) {
  const { isQuiet, ignoresGroups } = state.quietChannels[uid]?.[firstChannelId] ?? {}
  return {
    channelNotifyStatus: Number(!isQuiet),
    lotteryNotifyStatus: 1,
    identityNotifyStatus: Number(!ignoresGroups),
    identityList: groupsOfMember(state, uid, firstChannelId).map(({ id }) => String(id)),
    secondChannelStatusMap: Object.fromEntries(
      viewableIn(state, uid, firstChannelId).map((room) => [
        room.id,
        Number(isNoted(state, uid, room)),
      ]),
    ),
  }
}
