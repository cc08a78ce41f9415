/*
 * Answers the read-only questions a client asks to draw its side bar: which channels to list,
 * which rooms stand in them, and what the caller may do there. Most routes identify the caller,
 * check the fields, find the channel or room in the shared state and turn it into the names
 * clients expect. Room lists, their extra data and the manage data share one helper that drops
 * rooms the caller may not view, so the three agree on what is visible. Online people come from
 * the chat and the voice rooms, not from the stored state.
 */
import { pick } from 'es-toolkit'
import * as v from 'valibot'
import { SubChannelType } from '#common/channel-kinds'
import { signedInCaller } from '../callers'
import { groupNumber, groupsIn } from '../channel-layout'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { lookOf, tagOf } from '../identity-group-records'
import { groupsOf } from '../identity-groups'
import { topicIdOf } from '../im/ids'
import { viewUser } from '../im/views'
import { describeWaiting } from '../join-applications'
import { describeOpenLottery } from '../lotteries'
import {
  findFirstChannel,
  findSubChannel,
  manages,
  mustView,
  rightsIn,
  rightsOfUser,
  viewableIn,
} from '../rights'
import type { FirstChannel, IdentityGroup, SubChannel } from '../state'
import { bizTypeOf, peopleLimitOf } from '../sub-channel-settings'
import { describeToDos, hasToDo } from '../to-dos'
import { describeDissolution } from './dissolving'
import { isNoted } from './notice-switches'
import { pictureAddress } from './pictures'

const PATH = '/japi/channel/pc'

const FOUNDED_BY_USER = 2
/** As many as clients show. */
const MOST_PEOPLE = 6

const Page = v.object({ current: Id, size: Id, curFirstChannelId: v.optional(v.string()) })
const Channel = v.object({ firstChannelId: Id })
const Room = v.object({ secondChannelId: Id })
/**
 * The ids come as one text: "12,15" becomes [12, 15]. A part that is no number becomes NaN, finds
 * no channel later and is dropped.
 */
const Channels = v.object({
  firstChannelIdsStr: v.pipe(
    v.string(),
    v.transform((ids) => ids.split(',').map(Number)),
  ),
})

/** Channels and their rooms, as the side bar shows them. */
export const channelLists: Feature = {
  pc(host, platform) {
    const { addresses, chat, state, voiceRooms } = platform
    const describe = (channel: FirstChannel) => {
      const { id, name, type, ownerUid, avatar, banner, liveRoom, heat } = channel
      // Member records are keyed by uid as text, while presence is asked with numbers, hence the
      // conversion. heat is left out altogether when the channel has none, and only its value and
      // description are passed on, not its tasks.
      return {
        id,
        name,
        type,
        ownerUid,
        headUrl: pictureAddress(addresses, avatar),
        bannerUrl: pictureAddress(addresses, banner),
        channelKey: liveRoom ? String(liveRoom.id) : '',
        defaultSecondChannelId: channel.defaultSubChannelId,
        onlineCountSwitch: Number(!channel.hidesOnlineCount),
        onlineFansNum: Object.keys(state.members[id] ?? {}).filter((uid) =>
          chat.presence.has(Number(uid)),
        ).length,
        totalFansNum: Object.keys(state.members[id] ?? {}).length,
        ...(heat && { heat: pick(heat, ['value', 'description']) }),
      }
    }

    // The channel that the caller visits stands there too, whether he has joined it or not.
    host.get(`${PATH}/v3/first/list`, (request) => {
      const uid = signedInCaller(state, request)
      const { current, size, curFirstChannelId } = checkFields(Page, request.query)
      const joined = Object.values(state.firstChannels).filter(({ id }) => state.members[id]?.[uid])
      // Without curFirstChannelId the key is NaN, which finds nothing.
      const visited = state.firstChannels[Number(curFirstChannelId)]
      // Added on the first page only, or it would come up again on each page. It comes on top of
      // the page and isn't counted in total, so with size 20 the first page can hold 21 records.
      const isAdded = current === 1 && visited && !joined.includes(visited)
      const page = joined.slice((current - 1) * size, current * size)
      return success({
        total: joined.length,
        records: [...(isAdded ? [visited] : []), ...page].map(describe),
      })
    })

    host.get(`${PATH}/v3/first/basicInfo`, (request) => {
      const uid = signedInCaller(state, request)
      const { firstChannelId } = checkFields(Channel, request.query)
      const channel = findFirstChannel(state, firstChannelId)
      // id and name are taken out because this answer carries them under longer names; the other
      // fields pass through unchanged.
      const { id, name, ...fields } = describe(channel)
      // A channel without access settings reports enter type 1, matching the channel settings,
      // which delete them for that type. What describeWaiting tells goes to managers only; for
      // others a false is spread, which adds nothing.
      return success({
        firstChannelId: id,
        firstChannelName: name,
        ...fields,
        ...describeDissolution(channel),
        createSource: FOUNDED_BY_USER,
        defaultSecondChannelName: state.subChannels[channel.defaultSubChannelId]?.name,
        channelEnterType: channel.access?.type ?? 1,
        showNewUserVerify: 0,
        ...(manages(state, uid, id) && describeWaiting(channel)),
      })
    })

    const describeRoom = (subChannel: SubChannel, uid: number) => {
      // The password is read only to tell whether there is one; its text doesn't go into the
      // answer.
      const { id, firstChannelId, name, type, password, liveRoomId } = subChannel
      // Post rooms get an empty topic id. The channel's name and the inside flag are those of the
      // channel that owns the room, which may differ from the one whose list it stands in.
      return {
        secondChannelId: id,
        secondChannelName: name,
        secondChannelType: type,
        secondChannelBizType: bizTypeOf(subChannel),
        secondChannelImTopicId: type === SubChannelType.post ? '' : topicIdOf(firstChannelId, id),
        extFirstChannelId: firstChannelId,
        extFirstChannelName: state.firstChannels[firstChannelId]?.name,
        needPassword: Number(Boolean(password)),
        notifyStatus: Number(isNoted(state, uid, subChannel)),
        inside: Number(state.members[firstChannelId]?.[uid] !== undefined),
        ...(liveRoomId && { relateId: liveRoomId }),
      }
    }
    const describeExtras = (room: SubChannel, uid: number) => {
      const people = voiceRooms.peopleIn(room)
      // The stored extras come first, so values worked out now win over stored ones of the same
      // name. An empty room has neither a number of people nor a list of them.
      return {
        ...room.extras,
        todoFlag: Number(hasToDo(state, uid, room.id)),
        ...describeOpenLottery(state, room.id),
        maxPeopleNum: peopleLimitOf(room),
        ...(people.length > 0 && {
          onlinePeopleNum: people.length,
          topPeopleList: people.slice(0, MOST_PEOPLE).map((uid) => {
            // This uid is the person in the room and hides the caller's uid of the enclosing
            // function.
            const { nickname, avatar } = viewUser(platform, uid)
            const channelNickname = state.members[room.firstChannelId]?.[uid]?.nickname ?? ''
            return { uid, nickname, headUrl: avatar, channelNickname, isVoiceMuted: true }
          }),
        }),
      }
    }
    const roomsOf = (channel: FirstChannel, uid: number) => {
      const rightsOf = rightsOfUser(state, uid)
      // Groups keep their order and stay in the result even when no room in them is visible. An id
      // without a room behind it is skipped instead of failing the whole list.
      return groupsIn(state, channel.id).map((group) => ({
        group,
        rooms: group.subChannelIds
          .flatMap((id) => state.subChannels[id] ?? [])
          // Rooms of other channels stand there for everybody, and say at the door whom they are for.
          .filter((room) => room.firstChannelId !== channel.id || rightsOf(room).mayView),
      }))
    }

    host.get(`${PATH}/v3/second/secondChannelList`, (request) => {
      const uid = signedInCaller(state, request)
      const { firstChannelId } = checkFields(Channel, request.query)
      const channel = findFirstChannel(state, firstChannelId)
      return success({
        firstChannelId,
        userSecondChannelList: roomsOf(channel, uid).map(({ group, rooms }) => ({
          groupId: groupNumber(group),
          groupName: group.name,
          groupType: group.type,
          secondChannelList: rooms.map((room) => describeRoom(room, uid)),
        })),
      })
    })

    host.get(`${PATH}/v3/second/secondChannelListExtInfo`, (request) => {
      const uid = signedInCaller(state, request)
      const { firstChannelId } = checkFields(Channel, request.query)
      const rooms = roomsOf(findFirstChannel(state, firstChannelId), uid)
      // Keyed by room id, so a client can join these data to the room list, which comes from the
      // same helper.
      return success({
        secondIdToExtInfoMap: Object.fromEntries(
          rooms.flatMap((entry) => entry.rooms).map((room) => [room.id, describeExtras(room, uid)]),
        ),
      })
    })

    host.get(`${PATH}/v3/first/secondChannelManageData`, (request) => {
      const uid = signedInCaller(state, request)
      const { firstChannelId } = checkFields(Channel, request.query)
      const rightsOf = rightsOfUser(state, uid)
      // Seeing a room isn't enough here: only rooms the caller manages remain.
      const rooms = roomsOf(findFirstChannel(state, firstChannelId), uid)
        .flatMap((entry) => entry.rooms)
        .filter((room) => rightsOf(room).manages)
      return success({
        secondChannelManageData: Object.fromEntries(
          rooms.map(({ id, firstChannelId: ownerId }) => {
            // The group is looked up in the channel that owns the room, because rooms of other
            // channels can stand in this list too. Without such a group the id is left out.
            const admins = groupsOf(state, ownerId).find(({ subChannelId }) => subChannelId === id)
            return [
              id,
              { manage: 1, ...(admins && { subAdminIdentityGroupId: String(admins.id) }) },
            ]
          }),
        ),
      })
    })

    const describeGroup = (group: IdentityGroup) => {
      // Name and type are renamed below; the rest of the look is passed on as it is.
      const { name, type, ...look } = lookOf(group)
      return {
        ...look,
        identityGroupId: String(group.id),
        identityGroupName: name,
        identityGroupType: type,
        tagName: tagOf(group),
        showTagName: Number(group.showsTag),
      }
    }
    host.get(`${PATH}/v3/first/identityGroup/all`, (request) => {
      signedInCaller(state, request)
      const { firstChannelId } = checkFields(Channel, request.query)
      const groups = groupsOf(state, firstChannelId)
      // Groups tied to a single room are left out; they show up in that room's own list.
      return success(groups.filter(({ subChannelId }) => !subChannelId).map(describeGroup))
    })
    host.get(`${PATH}/v3/second/identityGroup/all`, (request) => {
      const uid = signedInCaller(state, request)
      const { secondChannelId } = checkFields(Room, request.query)
      const room = findSubChannel(state, secondChannelId)
      // Must come before the answer is built, or the room's groups would be told to somebody who
      // may not view it.
      mustView(state, uid, room)
      const groups = groupsOf(state, room.firstChannelId)
      // A group without subChannelId takes this room's id by default and so passes. The result is
      // the channel-wide groups plus those of this room.
      const isOfRoom = ({ subChannelId = room.id }: IdentityGroup) => subChannelId === room.id
      return success(groups.filter(isOfRoom).map(describeGroup))
    })

    host.get(`${PATH}/v3/first/batchQueryFirstExtraInfo`, (request) => {
      const uid = signedInCaller(state, request)
      const { firstChannelIdsStr: ids } = checkFields(Channels, request.query)
      const describeStanding = (channel: FirstChannel) => ({
        firstChannelId: channel.id,
        inside: Number(state.members[channel.id]?.[uid] !== undefined),
        viewSecondChannelList: viewableIn(state, uid, channel.id).map(({ id }) => ({
          secondChannelId: id,
        })),
      })
      // Ids of unknown channels are left out of the answer, so one stale id doesn't spoil the
      // whole batch.
      return success(
        Object.fromEntries(
          ids
            .flatMap((id) => state.firstChannels[id] ?? [])
            .map((channel) => [channel.id, describeStanding(channel)]),
        ),
      )
    })

    host.get(`${PATH}/first/defaultSecondChannel`, (request) => {
      const uid = signedInCaller(state, request)
      const { firstChannelId } = checkFields(Channel, request.query)
      const channel = findFirstChannel(state, firstChannelId)
      const room = state.subChannels[channel.defaultSubChannelId]
      // A default room that no longer exists and one the caller may not view both give an empty
      // object, not an error.
      const isOpen = room && rightsIn(state, uid, room).mayView
      return success(isOpen ? { secondChannelId: room.id } : {})
    })

    // No post has been written here yet.
    host.get(`${PATH}/first/unread`, (request) => {
      signedInCaller(state, request)
      return success([])
    })

    // Channels that stay in the list although their user has only visited them.
    host.get(`${PATH}/v3/first/roroze/whitelist`, () => success([]))

    host.get(`${PATH}/first/room/info`, (request) => {
      signedInCaller(state, request)
      const { firstChannelId } = checkFields(Channel, request.query)
      const { liveRoom } = findFirstChannel(state, firstChannelId)
      // Without a live room the answer carries no data. showStatus is 1 while the room is live and
      // 2 otherwise.
      return success(
        liveRoom && {
          roomName: liveRoom.name,
          nickName: liveRoom.streamer,
          showStatus: liveRoom.isLive ? 1 : 2,
        },
      )
    })

    host.get(`${PATH}/second/secondaryConfigList`, (request) => {
      const uid = signedInCaller(state, request)
      const { secondChannelId } = checkFields(Room, request.query)
      const room = findSubChannel(state, secondChannelId)
      // The live room's id is given to any signed-in caller, the to-dos only to those who may view
      // the room.
      return success({
        channelKey: findFirstChannel(state, room.firstChannelId).liveRoom?.id,
        ...(rightsIn(state, uid, room).mayView && describeToDos(state, uid, secondChannelId)),
      })
    })
  },
}
