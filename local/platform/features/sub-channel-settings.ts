import * as v from 'valibot'
import { LV2_RIGHT_MENU_PERMISSION_POINT_NAMES as menuPoints } from '#common/permission-points'
import { signedInCaller } from '../callers'
import { removeSubChannel } from '../channel-layout'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id, listOf, Switch } from '../field-types'
import { checkFields } from '../fields'
import type { Feature, Platform } from '../hosts'
import { topicIdOf } from '../im/ids'
import {
  findFirstChannel,
  findSubChannel,
  manages,
  mustManage,
  mustManageSubChannel,
  rightsIn,
} from '../rights'
import type { Group, State, SubChannel } from '../state'
import { changeSettings, describeRight, rightLists, settingsOf } from '../sub-channel-settings'

const PATH = '/japi/channel/pc'

const FirstChannel = v.object({ firstChannelId: Id })
const Place = v.object({ secondChannelId: Id })
const InChannel = v.object({ ...FirstChannel.entries, ...Place.entries })
const GroupIds = v.array(v.pipe(v.union([v.string(), v.number()]), v.transform(Number)))
const Edit = v.object({
  ...InChannel.entries,
  name: v.optional(v.pipe(v.string(), v.trim(), v.nonEmpty())),
  intro: v.optional(v.string()),
  password: v.optional(v.pipe(v.string(), v.regex(/^\d{0,6}$/))),
  slowSpeedMode: v.optional(Id),
  notifyStatus: v.optional(Switch),
  groupId: v.optional(Id),
  permissionList: v.optional(listOf(v.object({ type: v.number(), identityGroupList: GroupIds }))),
})

/** What the managers of sub-channels see and change. */
export const subChannelSettings: Feature = {
  pc(host, { chat, state }) {
    host.get(`${PATH}/group/rank/list`, (request) => {
      const { firstChannelId } = checkFields(FirstChannel, request.query)
      mustManage(state, request, firstChannelId)
      const groupList = groupsIn(state, firstChannelId).map(
        ({ id, name, type, subChannelIds }) => ({
          groupId: id,
          groupName: name,
          groupType: type,
          secondChannelList: subChannelIds
            .flatMap((subChannelId) => state.subChannels[subChannelId] ?? [])
            .map((subChannel) => ({
              secondChannelId: subChannel.id,
              secondChannelName: subChannel.name,
              permissionList: rightLists(state, subChannel),
            })),
        }),
      )
      return success({ groupList })
    })

    host.get(`${PATH}/second/config/info`, (request) => {
      const fields = checkFields(InChannel, request.query)
      const subChannel = findIn(state, fields)
      mustManageSubChannel(state, request, subChannel)
      return success({ ...fields, type: subChannel.type, ...settingsOf(state, subChannel) })
    })

    host.get(`${PATH}/v3/second/querySecondInfo`, (request) => {
      const { secondChannelId } = checkFields(Place, request.query)
      const subChannel = findSubChannel(state, secondChannelId)
      mustManageSubChannel(state, request, subChannel)
      const { name, intro, permissionList, notifyStatus, ...settings } = settingsOf(
        state,
        subChannel,
      )
      return success({
        ...settings,
        secondChannelName: name,
        secondChannelIntro: intro,
        secondChannelType: subChannel.type,
        groupList: groupsIn(state, subChannel.firstChannelId).map((group) => ({
          groupId: group.id,
          groupName: group.name,
        })),
        viewIdentities: describeRight(state, subChannel, 'viewed'),
        speakIdentities: describeRight(state, subChannel, 'voiced'),
      })
    })

    host.get(`${PATH}/v3/second/rightMenuList`, (request) => {
      const uid = signedInCaller(state, request)
      const subChannel = findIn(state, checkFields(InChannel, request.query))
      const rights = rightsIn(state, uid, subChannel)
      const { markRead, notify, setting, subManage, delete: remove } = menuPoints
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
      mustManageSubChannel(state, request, subChannel)
      for (const notice of changeSettings(state, subChannel, changes)) {
        chat.notify({ firstChannelId }, notice, place)
      }
      return success()
    })

    host.post(`${PATH}/second/config/delete`, (request) => {
      const place = checkFields(InChannel, request.body)
      mustManage(state, request, place.firstChannelId)
      deleteRoom({ chat, state }, findIn(state, place))
      return success()
    })
  },
}

export function deleteRoom(
  { chat, state }: Pick<Platform, 'chat' | 'state'>,
  room: SubChannel,
): void {
  const { id, firstChannelId } = room
  removeSubChannel(state, room)
  const topicIds = [topicIdOf(firstChannelId, id)]
  chat.announce({ firstChannelId }, { type: 'topicsDeleted', topicIds })
}

function findIn(state: State, place: v.InferOutput<typeof InChannel>) {
  const subChannel = findSubChannel(state, place.secondChannelId)
  if (subChannel.firstChannelId === place.firstChannelId) return subChannel
  throw new Refusal(BAD_REQUEST, '该子频道不在此频道中')
}

const groupsIn = (state: State, firstChannelId: number): Group[] =>
  findFirstChannel(state, firstChannelId).groupIds.flatMap((id) => state.groups[id] ?? [])
