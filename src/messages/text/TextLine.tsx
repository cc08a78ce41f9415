import { getSingleInstance } from '../../services/service-look-up'
import { MessageServices } from './message-services'
import { TextPayloadArray } from './TextPayloadArray'

/** More never shows in a line. */
const LONGEST = 300

/** A text in one line, where only its emoji are more than text. */
export function TextLine({ text }: { text: string }) {
  const start = text.slice(0, LONGEST).replace(/\s+/g, ' ')
  const parts = getSingleInstance(MessageServices).switchReplyEmoji([
    { type: 'text', value: start },
  ])
  return <TextPayloadArray array={parts} />
}
