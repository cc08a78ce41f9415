/*
 * Screens text against a fixed list of words and measures its length. Two routes report the
 * results to clients, while mustBePublishable turns the same two checks into refusals for the code
 * that calls it.
 */
import * as v from 'valibot'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'

const Text = v.object({ source: v.string(), text: v.string() })
const Measured = v.object({ str: v.string() })
const SENSITIVE = ['敏感词', '代练', '外挂']

export const isSensitive = (text: string) => SENSITIVE.some((word) => text.includes(word))

/** A Chinese character counts as two letters. */
export const lengthOf = (text: string) =>
  [...text].reduce((length, sign) => length + (sign > '\u00ff' ? 2 : 1), 0)

/** Names that everybody reads. `what` is what they name. */
export function mustBePublishable(text: string, what: string, most: number): void {
  // The limit counts letters but the message speaks of Chinese characters, hence the half: with a
  // limit of 20, ten such characters pass and the answer names 10.
  if (lengthOf(text) > most) throw new Refusal(BAD_REQUEST, `${what}最多${most / 2}个字`)
  if (isSensitive(text)) throw new Refusal(BAD_REQUEST, `${what}包含敏感词`)
}

export const textScreening: Feature = {
  pc(host) {
    host.get('/japi/channel/pc/common/tool/checkStringSync', ({ query }) => {
      const { text } = checkFields(Text, query)
      return success({ hitSensitive: isSensitive(text) })
    })
    host.get('/japi/channel/pc/common/tool/checkStringLen', ({ query }) =>
      success({ length: lengthOf(checkFields(Measured, query).str) }),
    )
  },
}
