import * as v from 'valibot'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { anyone } from '../signed-requests'
import { answerRoomMethods } from '../voice/room-methods'
import { listGates, SCHEDULE } from '../voice/schedule'
import { answerSettingsMethods } from '../voice/settings-methods'

const GateList = v.object({
  appid: v.number(),
  uid: v.number(),
  rid: v.number(),
  timestamp: v.number(),
  token: v.string(),
  count: v.number(),
})

/** The voice service: its schedule, and the signal agents through which clients speak to it. */
export const voice: Feature = {
  main(host, platform) {
    // Voice clients read the answer without an envelope.
    host.post(SCHEDULE, anyone, ({ body }) => listGates(platform, checkFields(GateList, body)))
    answerSettingsMethods(platform)
    answerRoomMethods(platform)
    platform.signalAgents.open()
  },
}
