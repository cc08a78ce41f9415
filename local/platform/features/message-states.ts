import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { signedInCaller } from '../callers'
import { describeForms, describeTeams } from '../card-states'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { describeLotteries } from '../lotteries'
import { findSubChannel, mustView } from '../rights'

const Room = { secondChannelId: Id }
/** The cards of each kind by their sequences. */
const Sequences = v.object({
  [EnumBizType.LotteryStart]: v.optional(v.array(v.string()), []),
  [EnumBizType.CollectionForm]: v.optional(v.array(v.number()), []),
  [EnumBizType.DriveBlack]: v.optional(v.array(v.number()), []),
})
const Cards = v.object({
  ...Room,
  customMessageMapJson: v.pipe(v.string(), v.parseJson(), Sequences),
})

/** What clients ask about the cards of a page. */
export const messageStates: Feature = {
  pc(host, platform) {
    const { state } = platform

    host.post('/japi/channel/pc/customMessage/batchInfo', (request) => {
      const { secondChannelId, customMessageMapJson: cards } = checkFields(Cards, request.body)
      const uid = signedInCaller(state, request)
      mustView(state, uid, findSubChannel(state, secondChannelId))
      const { CollectionForm, DriveBlack, LotteryStart } = EnumBizType
      return success({
        customMessageMap: {
          [LotteryStart]: describeLotteries(platform, secondChannelId, cards[LotteryStart], uid),
          [CollectionForm]: describeForms(platform, secondChannelId, cards[CollectionForm]),
          [DriveBlack]: describeTeams(platform, secondChannelId, cards[DriveBlack]),
        },
      })
    })
  },
}
