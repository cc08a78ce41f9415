import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import type { Platform } from './hosts'

const SUSPENDED = 4

/** People write these records into the chat: any other is no form. */
const Form = v.pipe(
  v.string(),
  v.parseJson(),
  v.object({
    bizType: v.literal(EnumBizType.CollectionForm),
    data: v.object({ status: v.number(), endTime: v.number() }),
  }),
)

/** What has become of the forms among these messages: each ends at its deadline. */
export const describeForms = (
  { chat }: Platform,
  subChannelId: number,
  sequences: readonly number[],
) =>
  Object.fromEntries(
    sequences.flatMap((sequence) => {
      const element = chat.find(subChannelId, sequence)?.elements[0]
      const form = v.safeParse(Form, element && 'data' in element ? element.data : undefined)
      if (!form.success) return []
      const { status, endTime } = form.output.data
      const isOver = endTime * 1000 < Date.now()
      return [[sequence, { msgSeq: sequence, status: isOver ? SUSPENDED : status }]]
    }),
  )
