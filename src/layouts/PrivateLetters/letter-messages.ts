import * as v from 'valibot'

const LetterMessage = v.variant('type', [
  v.object({ type: v.literal('closeLetter') }),
  v.object({ type: v.literal('initLetter') }),
  v.object({
    type: v.literal('sendToclientLeft'),
    data: v.object({ num: v.pipe(v.number(), v.integer(), v.minValue(0)) }),
  }),
])

/** What the letter page says; nothing for anything else. */
export function readLetterMessage(data: unknown) {
  const message = v.safeParse(LetterMessage, data)
  return message.success ? message.output : undefined
}
