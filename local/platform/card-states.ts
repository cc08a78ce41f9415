import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import type { Platform } from './hosts'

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
export const describeForms = describer(Form, ({ data: { status, endTime } }, msgSeq) => ({
  msgSeq,
  status: endTime * 1000 < Date.now() ? FORM_OVER : status,
}))

/** Nobody waits for a match longer than a day. */
export const describeTeams = describer(Team, ({ data }, _sequence, time) => ({
  ...data,
  teamState: time + DAY < Date.now() ? TEAM_OVER : data.teamState,
}))
