import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { findMessage } from '../room-messages'

const Report = v.object({
  secondChannelId: Id,
  msgSeq: Id,
  reason: v.pipe(v.string(), v.maxLength(1000)),
  reasonType: v.pipe(Id, v.minValue(11), v.maxValue(18)),
})

/** Messages that members find against the rules. */
export const messageReports: Feature = {
  pc(host, platform) {
    const { state } = platform
    host.post('/japi/channel/pc/chat/tipOff', (request) => {
      const uid = signedInCaller(state, request)
      const { secondChannelId, msgSeq, ...report } = checkFields(Report, request.body)
      findMessage(platform, uid, secondChannelId, msgSeq)
      state.reports.push({ uid, subChannelId: secondChannelId, sequence: msgSeq, ...report })
      return success()
    })
  },
}
