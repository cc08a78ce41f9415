import * as v from 'valibot'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { anyone } from '../signed-requests'
import { answerRoomMethods } from '../voice/room-methods'
import { listGates, SCHEDULE } from '../voice/schedule'
import { answerSettingsMethods } from '../voice/settings-methods'
import { answerStreamMethods } from '../voice/stream-methods'
import { VoiceStreams } from '../voice/streams'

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
    const streams = new VoiceStreams(platform.voiceRooms, platform.signalAgents)
    answerRoomMethods(platform, streams)
    answerStreamMethods(platform, streams)
    // Only now, so that people hear of somebody's leaving before they hear of his stream's end.
    streams.open()
    platform.signalAgents.open()
  },
}
