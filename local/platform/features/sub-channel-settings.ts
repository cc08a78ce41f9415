/*
 * Lets managers list, inspect, create, change and delete the rooms of a channel, and tells any
 * member which menu entries he has for a room. Handlers find the room, check the caller's rights
 * and the new settings, and only then write to the shared state, so a refusal leaves nothing half
 * done. Clients hear of changes through `chat` after the state holds them. Reading and writing of
 * the settings themselves is left to `sub-channel-settings`, and the place of rooms in groups to
 * `channel-layout`.
 */
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { isPostType, SubChannelType } from '#common/channel-kinds'
import { LV2_RIGHT_MENU_PERMISSION_POINT_NAMES as menuPoints } from '#common/permission-points'
import { signedInCaller } from '../callers'
import { addSubChannel, groupNumber, groupsIn, removeSubChannel } from '../channel-layout'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature, Platform } from '../hosts'
import { topicIdOf } from '../im/ids'
import { findSubChannel, manages, mustManage, mustManageSubChannel, rightsIn } from '../rights'
import type { State, SubChannel } from '../state'
import {
  bizTypeOf,
  changeSettings,
  checkSettings,
  describeRight,
  findGroup,
  rightLists,
  SettingsFields,
  settingsOf,
} from '../sub-channel-settings'
import { findLiveRoom } from './site-pages'

const PATH = '/japi/channel/pc'

/**
 * Inside the handlers `chat` is the service that sends notices and hides this one, which is why
 * they name kinds through SubChannelType.
 */
const { chat, post, voice, subLive, listLive, listCate } = SubChannelType
const KINDS = [chat, post, voice, subLive, listLive, listCate]

/** Seconds between two messages of a member, with their names; some are written below the slider. */
const slowModes = [
  { value: 0, name: '关闭', showName: 1 },
  { value: 5, name: '5秒', showName: 0 },
  { value: 10, name: '10秒', showName: 1 },
  { value: 30, name: '30秒', showName: 0 },
  { value: 60, name: '1分钟', showName: 1 },
  { value: 300, name: '5分钟', showName: 0 },
  { value: 600, name: '10分钟', showName: 1 },
]

const FirstChannel = v.object({ firstChannelId: Id })
const Place = v.object({ secondChannelId: Id })
const InChannel = v.object({ ...FirstChannel.entries, ...Place.entries })
const Edit = v.object({ ...InChannel.entries, ...SettingsFields.entries })
const NewRoom = v.object({
  ...FirstChannel.entries,
  ...SettingsFields.entries,
  type: v.pipe(Id, v.picklist(KINDS)),
  bizType: v.optional(Id),
  relateId: v.optional(Id),
})

/** What the managers of sub-channels see and change. */
export const subChannelSettings: Feature = {
  pc(host, { chat, state }) {
    host.get(`${PATH}/group/rank/list`, (request) => {
      const { firstChannelId } = checkFields(FirstChannel, request.query)
      mustManage(state, request, firstChannelId)
      // An id in a group without a sub-channel in the state is left out, as flatMap drops the
      // empty array put in its place.
      const groupList = groupsIn(state, firstChannelId).map((group) => ({
        groupId: groupNumber(group),
        groupName: group.name,
        groupType: group.type,
        secondChannelList: group.subChannelIds
          .flatMap((subChannelId) => state.subChannels[subChannelId] ?? [])
          .map((subChannel) => ({
            secondChannelId: subChannel.id,
            secondChannelName: subChannel.name,
            permissionList: rightLists(state, subChannel),
          })),
      }))
      return success({ groupList })
    })

    host.get(`${PATH}/second/config/info`, (request) => {
      const fields = checkFields(InChannel, request.query)
      // Found before the rights are checked, because the right to manage is asked for this very
      // room.
      const subChannel = findIn(state, fields)
      mustManageSubChannel(state, request, subChannel)
      return success({ ...fields, type: subChannel.type, ...settingsOf(state, subChannel) })
    })

    host.get(`${PATH}/v3/second/querySecondInfo`, (request) => {
      const { secondChannelId } = checkFields(Place, request.query)
      const subChannel = findSubChannel(state, secondChannelId)
      mustManageSubChannel(state, request, subChannel)
      const { firstChannelId, liveRoomId } = subChannel
      // The name and intro are sent under longer names below. permissionList and notifyStatus are
      // taken out so that they do not get into the answer with the rest.
      const { name, intro, permissionList, notifyStatus, ...settings } = settingsOf(
        state,
        subChannel,
      )
      const groups = groupsIn(state, firstChannelId).map((group) => ({
        groupId: groupNumber(group),
        groupName: group.name,
      }))
      // The answer has a group 0 in any case: groups 5 and 6 become 0, 5, 6, while a list that has
      // 0 already stays as it is.
      const isUngrouped = ({ groupId }: { groupId: number }) => groupId === 0
      // A room without a live room gets no relateId at all. The 'voiced' right is sent as
      // publishIdentities for rooms with posts and as speakIdentities for the others.
      return success({
        ...settings,
        secondChannelName: name,
        secondChannelIntro: intro,
        secondChannelType: subChannel.type,
        secondChannelBizType: bizTypeOf(subChannel),
        ...(liveRoomId && { relateId: liveRoomId }),
        groupList: groups.some(isUngrouped) ? groups : [{ groupId: 0, groupName: '' }, ...groups],
        viewIdentities: describeRight(state, subChannel, 'viewed'),
        [isPostType(subChannel.type) ? 'publishIdentities' : 'speakIdentities']: describeRight(
          state,
          subChannel,
          'voiced',
        ),
      })
    })

    host.get(`${PATH}/v3/second/rightMenuList`, (request) => {
      const uid = signedInCaller(state, request)
      const place = checkFields(InChannel, request.query)
      const subChannel = findSubChannel(state, place.secondChannelId)
      // It may be linked in there.
      const isThere = groupsIn(state, place.firstChannelId).some(({ subChannelIds }) =>
        subChannelIds.includes(subChannel.id),
      )
      // findIn would be too strict here, since it compares the room's own channel, and a linked
      // room has another one.
      if (!isThere) throw new Refusal(BAD_REQUEST, '该子频道不在此频道中')
      const rights = rightsIn(state, uid, subChannel)
      const { markRead, notify, setting, subManage, delete: remove } = menuPoints
      // The entries add up by right: members who may view the room, those who manage it, and
      // managers of its channel. The last is asked of the room's own channel, so managing a
      // channel that merely links the room does not offer its deletion.
      return success({
        secondChannelRightMenuList: [
          ...(rights.isMember && rights.mayView ? [markRead, notify] : []),
          ...(rights.manages ? [setting] : []),
          ...(manages(state, uid, subChannel.firstChannelId) ? [subManage, remove] : []),
        ],
      })
    })

    host.post(`${PATH}/second/config/edit`, (request) => {
      const { firstChannelId, secondChannelId, ...changes } = checkFields(Edit, request.body)
      const place = { firstChannelId, secondChannelId }
      const subChannel = findIn(state, place)
      const uid = mustManageSubChannel(state, request, subChannel)
      // Comes before the first write, as does the check of the group below, so a refused edit
      // changes nothing.
      checkSettings(state, subChannel, changes)
      const { groupId } = settingsOf(state, subChannel)
      // Someone who manages only this room may not move it; that takes the right to manage the
      // channel. An edit without groupId counts as staying, and so does one that names the present
      // group.
      if ((changes.groupId ?? groupId) !== groupId) mustManage(state, request, firstChannelId)
      // The switch belongs to the caller and not to the room, so it is kept under his uid.
      switchOwnNotices(uid, secondChannelId, changes.notifyStatus)
      // changeSettings returns the kinds of notice that its changes call for, and each is sent
      // with the same place.
      for (const notice of changeSettings(state, subChannel, changes)) {
        chat.notify({ firstChannelId }, notice, place)
      }
      return success()
    })

    host.post(`${PATH}/second/config/add`, (request) => {
      const fields = checkFields(NewRoom, request.body)
      // The name and groupId are kept out of `settings`, because addSubChannel already uses them
      // when it makes the room.
      const { firstChannelId, name, type, relateId, bizType, groupId = 0, ...settings } = fields
      const uid = mustManage(state, request, firstChannelId)
      if (!name) throw new Refusal(BAD_REQUEST, '子频道名称不能为空')
      // There is no room yet, so the check gets an object with the type and channel of the coming
      // one. It has to run before addSubChannel, or a refused setting would leave a room behind.
      checkSettings(state, { type, firstChannelId, name: '' }, { name, groupId, ...settings })
      // Only this kind must name a live room that exists. A missing relateId is looked up as 0.
      if (type === SubChannelType.subLive && !findLiveRoom(state, relateId ?? 0)) {
        throw new Refusal(BAD_REQUEST, '直播间不存在')
      }
      // findGroup is evaluated first, so if it refuses the group no room is made. A bizType or
      // relateId that is missing or 0 leaves its field out.
      const room = addSubChannel(state, findGroup(state, firstChannelId, groupId), {
        name,
        type,
        ...(bizType && { bizType }),
        ...(relateId && { liveRoomId: relateId }),
      })
      const { id } = room
      // The notices that this returns are not sent, as the one about the new room follows below.
      changeSettings(state, room, settings)
      switchOwnNotices(uid, id, settings.notifyStatus)
      // Rooms with posts get no topic announced, only the notice that follows.
      if (!isPostType(type)) {
        const topicId = topicIdOf(firstChannelId, id)
        chat.announce({ firstChannelId }, { type: 'topicCreated', topicId })
      }
      const place = { firstChannelId, secondChannelId: id }
      chat.notify({ firstChannelId }, EnumBizType.SubCNAdd, place)
      return success(id)
    })

    host.get(`${PATH}/second/config/getSlowSpeedModeOptionList`, (request) => {
      signedInCaller(state, request)
      return success(slowModes)
    })

    function switchOwnNotices(uid: number, roomId: number, isOn: boolean | undefined) {
      // Undefined means that the request did not mention the switch, while false turns notices
      // off, so a test for falsy values would lose the latter.
      if (isOn === undefined) return
      // Copies the user's other switches and replaces one: {1: true} with room 2 off becomes {1:
      // true, 2: false}. Spreading undefined adds nothing, so the first switch works as well.
      state.noticeSwitches[uid] = { ...state.noticeSwitches[uid], [roomId]: isOn }
    }

    host.post(`${PATH}/second/config/delete`, (request) => {
      const place = checkFields(InChannel, request.body)
      // Managing the room alone is not enough, in keeping with the menu above.
      mustManage(state, request, place.firstChannelId)
      deleteRoom({ chat, state }, findIn(state, place))
      return success()
    })
  },
}

/**
 * Checks no rights itself, so a caller has to do that first, as the handler above does.
 */
export function deleteRoom(
  { chat, state }: Pick<Platform, 'chat' | 'state'>,
  room: SubChannel,
): void {
  const { id, firstChannelId } = room
  // Removed before the announcement, so that a client who reacts to it no longer finds the room.
  removeSubChannel(state, room)
  const topicIds = [topicIdOf(firstChannelId, id)]
  chat.announce({ firstChannelId }, { type: 'topicsDeleted', topicIds })
}

/**
 * Ties the room to the channel in the request. Handlers that check rights on that channel depend
 * on this, or a manager of one channel could name a room of another.
 */
function findIn(state: State, place: v.InferOutput<typeof InChannel>) {
  const subChannel = findSubChannel(state, place.secondChannelId)
  if (subChannel.firstChannelId === place.firstChannelId) return subChannel
  throw new Refusal(BAD_REQUEST, '该子频道不在此频道中')
}
