import * as v from 'valibot'
import {
  LV1_CHANNEL_PERMISSION_POINT_NAMES as channelPoints,
  LV2_CHANNEL_PERMISSION_POINT_NAMES as subChannelPoints,
} from '#common/permission-points'
import { signedInCaller } from '../callers'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { lookOf } from '../identity-group-records'
import { groupsOfMember, highestFirst } from '../identity-groups'
import { IM_TYPES } from '../im/paths'
import { slowModeFor } from '../im/slow-mode'
import { findFirstChannel, findSubChannel, manages, mustView, type Rights } from '../rights'
import { mustBeWelcome } from './joining'

const FirstChannel = v.object({ firstChannelId: Id })
const SubChannel = v.object({ secondChannelId: Id })

/** What the caller may do in a channel, as points that clients look up. */
export const permissions: Feature = {
  pc(host, { chat, state }) {
    host.get('/japi/channel/pc/v3/first/permission', (request) => {
      const uid = signedInCaller(state, request)
      const { firstChannelId } = checkFields(FirstChannel, request.query)
      const { ownerUid } = findFirstChannel(state, firstChannelId)
      const { exit, closeChannel, addManageMember, groupNotify, ...managing } = channelPoints
      const isMember = state.members[firstChannelId]?.[uid] !== undefined
      return success({
        firstPermissionList: [
          ...(isMember ? [groupNotify] : []),
          ...(manages(state, uid, firstChannelId) ? Object.values(managing) : []),
          ...(uid === ownerUid ? [closeChannel, addManageMember] : isMember ? [exit] : []),
        ],
      })
    })

    host.get('/japi/channel/pc/v3/second/permission', (request) => {
      const uid = signedInCaller(state, request)
      const { secondChannelId } = checkFields(SubChannel, request.query)
      const subChannel = findSubChannel(state, secondChannelId)
      const { firstChannelId, password, type } = subChannel
      const channel = findFirstChannel(state, firstChannelId)
      const isMember = state.members[firstChannelId]?.[uid] !== undefined
      if (channel.fans && !channel.access && !isMember) mustBeWelcome(channel, uid)
      const rights = mustView(state, uid, subChannel)
      const own = highestFirst(groupsOfMember(state, uid, firstChannelId)).filter(
        (group) => !group.subChannelId || group.subChannelId === secondChannelId,
      )
      return success({
        permissionList: pointsFor(rights),
        identityList: own.map(lookOf),
        highestIdentityGroupId: String(own[0]?.id ?? ''),
        highestIdentityGroupType: own[0]?.type ?? 0,
        showTagList: own.filter(({ showsTag }) => showsTag).map(({ id }) => String(id)),
        extFirstChannelId: firstChannelId,
        inside: Number(rights.isMember),
        isOwner: Number(uid === channel.ownerUid),
        needPassword: Number(Boolean(password)),
        secondChannelType: type,
        imType: IM_TYPES[channel.imPath],
        ...(subChannel.robotCmd && { robotCmd: subChannel.robotCmd }),
        ...slowModeFor(state, chat, subChannel, uid),
      })
    })
  },
}

function pointsFor({ isMember, manages, leads, maySpeak }: Rights): string[] {
  const { chatSpeak, postSend, messageMore, ...others } = subChannelPoints
  const { voiceMicAll, voiceChangeMode, micromanage, ...managing } = others
  return [
    ...(isMember ? [messageMore] : []),
    ...(maySpeak ? [chatSpeak, postSend] : []),
    ...(leads ? [voiceMicAll, voiceChangeMode, micromanage] : []),
    ...(manages ? Object.values(managing) : []),
  ]
}
