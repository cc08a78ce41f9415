import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { findFirstChannel, findSubChannel } from '../rights'

const Room = v.object({ firstChannelId: Id, secondChannelId: Id })

/** Clients tell that the owner of a room has spoken there. */
export const ownerReports: Feature = {
  pc(host, { state }) {
    host.post('/japi/channel/pc/chat/anchorSpeakDot', (request) => {
      const uid = signedInCaller(state, request)
      const { secondChannelId } = checkFields(Room, request.body)
      const { firstChannelId } = findSubChannel(state, secondChannelId)
      if (findFirstChannel(state, firstChannelId).ownerUid !== uid) {
        throw new Refusal(BAD_REQUEST, '只有频道主的发言需要上报')
      }
      return success()
    })
  },
}
