/*
 * Lets managers ban a member for a reason and a time from fixed lists, lifts bans on request, and
 * ends those that are due. Both routes rely on mustLookAfter to check the caller and to turn the
 * request's member into the uid that ban and endBan take. A timer started with the pc host calls
 * endDueBans every 500 ms, so a ban may outlast its time by about half a second.
 */
import * as v from 'valibot'
import { FORBID_VOICE_DURATIONS, FORBID_VOICE_REASONS } from '#common/bans'
import { ban, endBan, endDueBans } from '../bans'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { mustLookAfter } from '../rights'

const PATH = '/japi/channel/pc'
const CLOCK = 500

/**
 * Refuses a number that is not a key of the table, so ban gets no other reasons or lengths.
 */
const oneOf = (table: readonly { key: number }[]) =>
  v.pipe(
    Id,
    v.check((value) => table.some(({ key }) => key === value)),
  )
const Member = v.object({ firstChannelId: Id, hashUid: v.string() })
const Ban = v.object({
  ...Member.entries,
  reason: oneOf(FORBID_VOICE_REASONS),
  timePeriod: oneOf(FORBID_VOICE_DURATIONS),
})

/** What the managers of a channel can do with its members. */
export const lookingAfterMembers: Feature = {
  pc(host, platform) {
    const { state } = platform
    const clock = setInterval(() => endDueBans(platform), CLOCK)
    // Without this the interval would go on after the host has closed and keep the process alive.
    host.addHook('onClose', async () => clearInterval(clock))

    host.post(`${PATH}/identityGroup/member/ban`, (request) => {
      const fields = checkFields(Ban, request.body)
      const { firstChannelId, reason, timePeriod: seconds } = fields
      const uid = mustLookAfter(state, request, fields)
      ban(platform, firstChannelId, uid, { reason, seconds })
      return success()
    })

    host.post(`${PATH}/identityGroup/member/ban/remove`, (request) => {
      const fields = checkFields(Member, request.body)
      endBan(platform, fields.firstChannelId, mustLookAfter(state, request, fields))
      return success()
    })
  },
}
