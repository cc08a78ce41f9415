import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { signedInCaller } from '../callers'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature, Platform } from '../hosts'
import { describeLotteries } from '../lotteries'
import { findSubChannel, mustView } from '../rights'

/** The cards of each kind by their sequences. */
const Sequences = v.object({
  [EnumBizType.LotteryStart]: v.optional(v.array(v.string()), []),
  [EnumBizType.CollectionForm]: v.optional(v.array(v.number()), []),
  [EnumBizType.DriveBlack]: v.optional(v.array(v.number()), []),
})
const Cards = v.object({
  secondChannelId: Id,
  customMessageMapJson: v.pipe(v.string(), v.parseJson(), Sequences),
})

const FORM_OVER = 4
const TEAM_OVER = 2
const DAY = 86_400_000

/** People write these records into the chat: any other is no card. */
const card = <Data extends v.GenericSchema>(bizType: EnumBizType, data: Data) =>
  v.pipe(v.string(), v.parseJson(), v.object({ bizType: v.literal(bizType), data }))

const Form = card(EnumBizType.CollectionForm, v.object({ status: v.number(), endTime: v.number() }))
const Team = card(
  EnumBizType.DriveBlack,
  v.looseObject({ schemeId: v.union([v.string(), v.number()]), teamState: v.number() }),
)

/** What has become of the cards of a kind among these messages, by their sequences. */
const describer =
  <Card>(
    schema: v.GenericSchema<unknown, Card>,
    describe: (card: Card, sequence: number, time: number) => object,
  ) =>
  ({ chat }: Platform, subChannelId: number, sequences: readonly number[]) =>
    Object.fromEntries(
      sequences.flatMap((sequence) => {
        const message = chat.find(subChannelId, sequence)
        const element = message?.elements[0]
        const found = v.safeParse(schema, element && 'data' in element ? element.data : undefined)
        if (!message || !found.success) return []
        return [[sequence, describe(found.output, sequence, message.time)]]
      }),
    )

/** Each ends at its deadline. */
const describeForms = describer(Form, ({ data: { status, endTime } }, msgSeq) => ({
  msgSeq,
  status: endTime * 1000 < Date.now() ? FORM_OVER : status,
}))

/** Nobody waits for a match longer than a day. */
const describeTeams = describer(Team, ({ data }, _sequence, time) => ({
  ...data,
  teamState: time + DAY < Date.now() ? TEAM_OVER : data.teamState,
}))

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
