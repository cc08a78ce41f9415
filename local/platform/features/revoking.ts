import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { mustRevoke, revokeMessage } from '../im/revoke'
import { findMessage } from '../room-messages'

const Message = v.object({ secondChannelId: Id, msgSeq: Id })

/** Taking messages back over the web API, where managers do it with those of others. */
export const revoking: Feature = {
  pc(host, platform) {
    host.post('/japi/channel/pc/chat/recall', (request) => {
      const uid = signedInCaller(platform.state, request)
      const { secondChannelId, msgSeq } = checkFields(Message, request.body)
      const { message, rights } = findMessage(platform, uid, secondChannelId, msgSeq)
      if (!rights.manages) mustRevoke(message, uid)
      revokeMessage(platform, message, uid, false)
      return success()
    })
  },
}
