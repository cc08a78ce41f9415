/*
 * Answers, for one room, the names, picture and chat ids a client needs to label a message from
 * there. The request names only the room; the channel follows from the room's own record, so the
 * two can't disagree.
 */
import * as v from 'valibot'
import { SubChannelBizType } from '#common/channel-kinds'
import { signedInCaller } from '../callers'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { groupIdOf, topicIdOf } from '../im/ids'
import { findFirstChannel, findSubChannel, mustView } from '../rights'
import { pictureAddress } from './pictures'

const SubChannel = v.object({ secondChannelId: Id })

/** Names of a room and its channel, for notices of messages there. */
export const channelNames: Feature = {
  pc(host, { addresses, state }) {
    host.get('/japi/channel/pc/v3/second/secondChannelComplexBaseInfo', (request) => {
      const uid = signedInCaller(state, request)
      const { secondChannelId } = checkFields(SubChannel, request.query)
      const subChannel = findSubChannel(state, secondChannelId)
      // Stands before the answer is put together, so whoever may not view the room doesn't learn
      // its name.
      mustView(state, uid, subChannel)
      const { id, name, avatar } = findFirstChannel(state, subChannel.firstChannelId)
      return success({
        firstChannelId: id,
        firstChannelImGroupId: groupIdOf(id),
        firstChannelName: name,
        firstChannelHeadUrl: pictureAddress(addresses, avatar),
        secondChannelId,
        secondChannelImTopicId: topicIdOf(id, secondChannelId),
        secondChannelName: subChannel.name,
        secondChannelHeadUrl: '',
        secondChannelType: subChannel.type,
        secondChannelBizType: SubChannelBizType.normal,
      })
    })
  },
}
